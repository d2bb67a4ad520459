import type { GiftCheckoutItem, GiftItem } from '../../catalogue/records';
import type { OrderedGift } from '../../purchase/splitIntoSingleGifts';

export interface CartRow extends Pick<
  GiftItem,
  'id' | 'name' | 'code' | 'price' | 'image' | 'weeklyLimit' | 'extraFields'
> {
  quantity: number;
}

/** Returns the gifts in the cart, newest first. Leaves out gifts that are no longer on sale. */
export const toCartRows = (cart: ReadonlyMap<string, number>, gifts: GiftItem[]): CartRow[] =>
  [...cart].reverse().flatMap(([id, quantity]) =>
    gifts
      .filter((gift) => gift.id === id)
      .map(({ name, code, price, image, weeklyLimit, extraFields }) => ({
        id,
        name,
        code,
        price,
        image,
        weeklyLimit,
        extraFields,
        quantity,
      })),
  );

/** The same gifts in two formats. Use `toCheckoutGifts` to create this record. */
export interface CheckoutGifts {
  /** For the order on the server. */
  items: GiftCheckoutItem[];
  /** The gifts for the messages that the app posts to the chat after the purchase. */
  giftParamsItems: OrderedGift[];
}

/**
 * Converts gifts into two lists: one for the order, and one for the chat messages. `extraText` is
 * the user's text for gifts with an extra field, such as the co-owner's name on a villa deed.
 */
export const toCheckoutGifts = (
  rows: Omit<CartRow, 'image' | 'weeklyLimit'>[],
  extraText: string,
): CheckoutGifts => ({
  items: rows.map(({ id, quantity, extraFields: [field] }) => ({
    productId: id,
    quantity,
    extraFields: field && extraText ? { [field.key]: extraText } : undefined,
  })),
  giftParamsItems: rows.map(({ id, name, code, quantity, price, extraFields: [field] }) => ({
    id,
    name,
    code,
    quantity,
    price,
    extraFields: field ? { [field.key]: extraText } : undefined,
  })),
});
