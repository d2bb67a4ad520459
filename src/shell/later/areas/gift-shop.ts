export { CartPage } from '@/gift-shop/cart/screen/CartPage';
export { GiftShopPage } from '@/gift-shop/shop/GiftShopPage';
