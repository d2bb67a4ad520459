import { createLazyScreen } from '@/shell';

export default createLazyScreen('devtools', 'Test');
