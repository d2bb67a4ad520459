/*
 * Turns the static product list into the catalogue a user sees and works out the weekly allowance
 * that checkout also enforces. Both figures come from counting `cabinet_entries`, where one row is
 * one unit: rows of all users raise the sold count, while the user's own rows since Monday lower
 * the allowance.
 */
import type { GiftProduct } from '@/gift-shop/catalogue/records';
import type { BackendContext } from '../context';
import type { Locale } from '../http/texts';
import { products } from './products';
import type { Product } from './products';

const getProductId = ({ code }: Product) => `gift-${code}`;

export const findProduct = (id: string): Product | undefined =>
  products.find((product) => getProductId(product) === id);

function getWeekStart(now: number): number {
  const monday = new Date(now);
  monday.setHours(0, 0, 0, 0);
  // `getDay()` gives 0 for Sunday, so adding 6 modulo 7 yields the days since Monday: Monday 0,
  // Wednesday 2, Sunday 6.
  monday.setDate(monday.getDate() - ((monday.getDay() + 6) % 7));
  return monday.getTime();
}

/**
 * Returns how many more units of a gift the user may buy this week, which ends on Sunday. Returns
 * undefined if there is no limit.
 */
export function getRemainingQuantity(
  { db, now }: BackendContext,
  userId: string,
  { code, maxPerWeek }: Product,
): number | undefined {
  if (maxPerWeek === undefined) return undefined;
  const bought = db
    .prepare(
      `SELECT count(*) FROM cabinet_entries
       WHERE user_id = ? AND product_code = ? AND gifted_at >= ?`,
    )
    .pluck()
    .get(userId, code, getWeekStart(now())) as number;
  // Stays at 0 if `maxPerWeek` is lowered below what the user has already bought.
  return Math.max(0, maxPerWeek - bought);
}

export function readCatalogue(
  context: BackendContext,
  userId: string,
  locale: Locale,
): GiftProduct[] {
  const counts = context.db
    .prepare('SELECT product_code, count(*) FROM cabinet_entries GROUP BY product_code')
    .raw()
    .all() as [code: string, count: number][];
  // `raw()` returns each row as a [code, count] pair, which is the form that `Map` accepts.
  const soldCounts = new Map(counts);
  return products.map((product) => {
    const { code, price, sold, extraFields, texts } = product;
    const [name, description] = texts[locale];
    return {
      id: getProductId(product),
      code,
      name,
      description,
      price,
      sold: sold + (soldCounts.get(code) ?? 0),
      purchasableQuantity: getRemainingQuantity(context, userId, product),
      extraFields,
    };
  });
}
