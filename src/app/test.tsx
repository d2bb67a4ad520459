import { lazyScreen } from '@/shell';

export default lazyScreen('devtools', 'Test');
