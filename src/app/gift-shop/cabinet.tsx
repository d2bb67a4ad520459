import { createLazyScreen } from '@/shell';

export default createLazyScreen('gift-shop', 'GiftCabinetPage');
