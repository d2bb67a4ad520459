import { screen } from '@/shell';

export default screen('gift-shop', 'GiftCabinetPage');
