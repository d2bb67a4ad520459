import type { GiftCheckoutItem, GiftItem } from '../../catalogue/records';
import type { PaidGift } from '../../purchase/toGiftParamsItems';

/** One gift of the cart, with what the shop says about it. */
export interface CartRow extends Pick<
  GiftItem,
  'id' | 'name' | 'code' | 'price' | 'image' | 'weeklyLimit' | 'extraFields'
> {
  quantity: number;
}

/** The newest first. What the shop no longer has is neither shown nor sold. */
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

interface GiftsToBuy {
  items: GiftCheckoutItem[];
  giftParamsItems: PaidGift[];
}

/** An order has one extra text, which goes to each gift that asks for one, under its own key. */
export const toGiftsToBuy = (rows: CartRow[], extraText: string): GiftsToBuy => ({
  items: rows.map(({ id, quantity, extraFields: [field] }) => ({
    productId: id,
    quantity,
    ...(field && extraText && { extraFields: { [field.key]: extraText } }),
  })),
  giftParamsItems: rows.map(({ id, name, code, quantity, price, extraFields: [field] }) => ({
    id,
    name,
    code,
    quantity,
    price,
    ...(field && { extraFields: { [field.key]: extraText } }),
  })),
});
