import type { Context } from '../context';
import { ApiError } from '../http/errors';

/** The balance is what the user's bills add up to. */
export const readBalance = ({ db }: Context, userId: string) =>
  db
    .prepare('SELECT coalesce(sum(amount), 0) FROM bills WHERE user_id = ?')
    .pluck()
    .get(userId) as number;

export function requireBalance(context: Context, userId: string, price: number): void {
  if (price > 0 && readBalance(context, userId) < price) {
    throw new ApiError(402, 'InsufficientBalance', { code: 1200, toast: 'balanceTooLow' });
  }
}

/** Puts an amount on the bill and answers the entry's id. */
export function credit({ db, now }: Context, userId: string, title: string, amount: number) {
  return db
    .prepare('INSERT INTO bills (user_id, title, amount, created_at) VALUES (?, ?, ?, ?)')
    .run(userId, title, amount, now()).lastInsertRowid;
}

export const charge = (context: Context, userId: string, title: string, amount: number) =>
  credit(context, userId, title, -amount);

/** Takes back what was charged for something that did not happen. */
export const cancelBill = ({ db }: Context, id: number | bigint) =>
  db.prepare('DELETE FROM bills WHERE id = ?').run(id);
