import type { GiftCheckoutItem, GiftItem } from '../catalogue/records';
import type { OrderedGift } from './splitIntoSingleGifts';

/** The gifts of one purchase in two formats. Use `toCheckoutGifts` to create this record. */
export interface CheckoutGifts {
  /** For the order on the server. */
  items: GiftCheckoutItem[];
  /** For the messages that the app posts to the chat after the purchase. */
  giftParamsItems: OrderedGift[];
}

interface ChosenGift extends Pick<GiftItem, 'id' | 'name' | 'code' | 'price' | 'extraFields'> {
  quantity: number;
}

/**
 * `extraText` is the user's text for gifts with an extra field, such as the co-owner's name on a
 * villa deed.
 */
export const toCheckoutGifts = (gifts: ChosenGift[], extraText: string): CheckoutGifts => ({
  items: gifts.map(({ id, quantity, extraFields: [field] }) => ({
    productId: id,
    quantity,
    extraFields: field && extraText ? { [field.key]: extraText } : undefined,
  })),
  giftParamsItems: gifts.map(({ id, name, code, quantity, price, extraFields: [field] }) => ({
    id,
    name,
    code,
    quantity,
    price,
    extraFields: field ? { [field.key]: extraText } : undefined,
  })),
});
