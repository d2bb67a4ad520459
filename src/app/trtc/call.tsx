import { lazyScreen } from '@/shell';

export default lazyScreen('call', 'TRTCPage');
