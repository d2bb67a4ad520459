export { GiftCabinetPage } from '@/gift-shop/cabinet/GiftCabinetPage';
export { CartPage } from '@/gift-shop/cart/screen/CartPage';
export { GiftShopPage } from '@/gift-shop/shop/GiftShopPage';
