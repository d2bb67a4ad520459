import type { GiftItem } from '../../catalogue/records';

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
