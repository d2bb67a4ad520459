import { lazyScreen } from '@/shell';

export default lazyScreen('gift-shop', 'GiftCabinetPage');
