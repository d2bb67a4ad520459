import { createLazyScreen } from '@/shell';

export default createLazyScreen('economy', 'TransferDetail');
