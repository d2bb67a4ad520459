import { screen } from '@/shell';

export default screen('devtools', 'Test');
