import { z } from 'zod';
import type { Context } from '../context';
import { ApiError } from '../http/errors';
import { userRoute } from '../http/route';
import type { Route } from '../http/route';
import { charge, requireBalance } from './balance';
import { dayOf } from './days';

const products = [
  { id: 'call-10', callMinutes: 10, price: 80 },
  { id: 'call-30', callMinutes: 30, price: 220 },
  { id: 'call-60', callMinutes: 60, price: 400 },
  { id: 'call-600', callMinutes: 600, price: 3500 },
];

const FREE_A_DAY = 5;

/** Minutes that were bought, and those that today brings. */
export const readCallMinutes = ({ db, now }: Context, userId: string) => ({
  callMinutesBalance: db
    .prepare('SELECT coalesce(sum(minutes), 0) FROM call_minutes WHERE user_id = ?')
    .pluck()
    .get(userId) as number,
  dailyAssets: [{ date: dayOf(now()), callMinutesTotal: FREE_A_DAY, callMinutesUsed: 0 }],
});

export const callMinuteRoutes = (context: Context): Route[] => [
  userRoute('GET', '/v1/store/products', () => ({ products })),
  userRoute('POST', '/v1/store/purchase', ({ body, userId }) => {
    const { productId } = body(z.object({ productId: z.string() }));
    const product = products.find(({ id }) => id === productId);
    if (!product) throw new ApiError(404, 'ProductNotFound', { toast: 'productGone' });
    context.db.transaction(() => {
      requireBalance(context, userId, product.price);
      charge(context, userId, '购买商品消耗', product.price);
      context.db
        .prepare('INSERT INTO call_minutes (user_id, minutes, created_at) VALUES (?, ?, ?)')
        .run(userId, product.callMinutes, context.now());
    })();
    return { product };
  }),
];
