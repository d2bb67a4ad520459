import { z } from 'zod';
import type { BackendContext } from '../context';
import { ApiError } from '../http/errors';
import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';
import { charge } from './balance';
import { toDateString } from './days';

const callMinuteProducts = [
  { id: 'call-10', callMinutes: 10, price: 80 },
  { id: 'call-30', callMinutes: 30, price: 220 },
  { id: 'call-60', callMinutes: 60, price: 400 },
  { id: 'call-600', callMinutes: 600, price: 3500 },
];

const FREE_MINUTES_PER_DAY = 5;

/** Returns the bought minutes that are left, and today's free minutes, including used ones. */
export const readCallMinutes = ({ db, now }: BackendContext, userId: string) => ({
  callMinutesBalance: db
    .prepare('SELECT coalesce(sum(minutes), 0) FROM call_minutes WHERE user_id = ?')
    .pluck()
    .get(userId) as number,
  dailyAssets: [
    {
      date: toDateString(now()),
      callMinutesTotal: FREE_MINUTES_PER_DAY,
      callMinutesUsed: db
        .prepare(
          'SELECT coalesce(sum(used), 0) FROM free_call_minutes WHERE user_id = ? AND day = ?',
        )
        .pluck()
        .get(userId, toDateString(now())) as number,
    },
  ],
});

export function getRemainingCallMinutes(context: BackendContext, userId: string): number {
  const { callMinutesBalance, dailyAssets } = readCallMinutes(context, userId);
  return dailyAssets.reduce(
    (sum, day) => sum + day.callMinutesTotal - day.callMinutesUsed,
    callMinutesBalance,
  );
}

/**
 * Charges one minute that began at the given time. Uses a free minute of that day if possible, or
 * else a bought minute. Returns false if the user has no minutes left.
 */
export function chargeCallMinute({ db }: BackendContext, userId: string, beganAt: number): boolean {
  // Insert a row only if the user still exists, because the account may be deleted during a call.
  const freeMinute = db
    .prepare(
      `INSERT INTO free_call_minutes (user_id, day, used)
       SELECT id, :day, 1 FROM users WHERE id = :userId
       ON CONFLICT DO UPDATE SET used = used + 1 WHERE used < :most`,
    )
    .run({ userId, day: toDateString(beganAt), most: FREE_MINUTES_PER_DAY });
  if (freeMinute.changes > 0) return true;
  const boughtMinute = db
    .prepare(
      `INSERT INTO call_minutes (user_id, minutes, created_at)
       SELECT :userId, -1, :at
       WHERE (SELECT sum(minutes) FROM call_minutes WHERE user_id = :userId) > 0`,
    )
    .run({ userId, at: beganAt });
  return boughtMinute.changes > 0;
}

export const createCallMinuteRoutes = (context: BackendContext): Route[] => [
  createAuthenticatedRoute('GET', '/v1/store/products', () => ({ products: callMinuteProducts })),
  createAuthenticatedRoute('POST', '/v1/store/purchase', ({ body, userId }) => {
    const { productId } = body(z.object({ productId: z.string() }));
    const product = callMinuteProducts.find(({ id }) => id === productId);
    if (!product) throw new ApiError(404, 'ProductNotFound', { toast: 'productGone' });
    context.db.transaction(() => {
      charge(context, userId, '购买商品消耗', product.price);
      context.db
        .prepare('INSERT INTO call_minutes (user_id, minutes, created_at) VALUES (?, ?, ?)')
        .run(userId, product.callMinutes, context.now());
    })();
    return { product };
  }),
];
