import { lazyScreen } from '@/shell';

export default lazyScreen('economy', 'Transfer');
