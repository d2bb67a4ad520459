import { createLazyScreen } from '@/shell';

export default createLazyScreen('call', 'TRTCPage');
