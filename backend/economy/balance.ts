import type { BackendContext } from '../context';
import { ApiError } from '../http/errors';

interface ExpiringAmount {
  id: number;
  left: number;
  expires_at: number;
}

/**
 * Returns the amounts that were added to the balance with an expiry time, earliest expiry first.
 * `left` is the part of an amount that the user has not spent yet.
 */
const readExpiringAmounts = ({ db }: BackendContext, userId: string) =>
  db
    .prepare(
      `SELECT id, expires_at, amount - (
         SELECT coalesce(sum(amount), 0) FROM timed_spending WHERE grant_id = timed_grants.id
       ) AS left
       FROM timed_grants WHERE user_id = ? ORDER BY expires_at, id`,
    )
    .all(userId) as ExpiringAmount[];

const recordBalanceChange = (
  { db }: BackendContext,
  userId: string,
  title: string,
  amount: number,
  createdAt: number,
) =>
  db
    .prepare('INSERT INTO bills (user_id, title, amount, created_at) VALUES (?, ?, ?, ?)')
    .run(userId, title, amount, createdAt).lastInsertRowid;

/**
 * Subtracts the unspent part of each expired amount from the balance. Each subtraction is a
 * separate entry in the user's payment history.
 */
export function removeExpiredBalance(context: BackendContext, userId: string): void {
  for (const { id, left, expires_at: expiresAt } of readExpiringAmounts(context, userId)) {
    if (expiresAt > context.now()) continue;
    context.db.transaction(() => {
      if (left > 0) recordBalanceChange(context, userId, '限时余额过期', -left, expiresAt);
      context.db.prepare('DELETE FROM timed_grants WHERE id = ?').run(id);
    })();
  }
}

/** Subtracts expired amounts, then returns the balance: the sum of the user's rows in `bills`. */
export function readBalance(context: BackendContext, userId: string): number {
  removeExpiredBalance(context, userId);
  return context.db
    .prepare('SELECT coalesce(sum(amount), 0) FROM bills WHERE user_id = ?')
    .pluck()
    .get(userId) as number;
}

/** Returns the part of the balance that will expire, and the earliest expiry time. */
export function readExpiringBalance(context: BackendContext, userId: string) {
  const grants = readExpiringAmounts(context, userId).filter(
    ({ left, expires_at }) => left > 0 && expires_at > context.now(),
  );
  return {
    amount: grants.reduce((sum, { left }) => sum + left, 0),
    expiresAt: grants[0]?.expires_at,
  };
}

export function requireSufficientBalance(
  context: BackendContext,
  userId: string,
  price: number,
): void {
  if (price > 0 && readBalance(context, userId) < price) {
    throw new ApiError(402, 'InsufficientBalance', { code: 1200, toast: 'balanceTooLow' });
  }
}

/**
 * Adds an amount to the user's balance. Each change of the balance is a row in `bills`, whose id is
 * returned.
 */
export function addToBalance(
  context: BackendContext,
  userId: string,
  title: string,
  amount: number,
) {
  removeExpiredBalance(context, userId);
  return recordBalanceChange(context, userId, title, amount, context.now());
}

export function addExpiringBalance(
  context: BackendContext,
  userId: string,
  title: string,
  amount: number,
  expiresAt: number,
): void {
  context.db.transaction(() => {
    addToBalance(context, userId, title, amount);
    context.db
      .prepare('INSERT INTO timed_grants (user_id, amount, expires_at) VALUES (?, ?, ?)')
      .run(userId, amount, expiresAt);
  })();
}

/**
 * Subtracts `amount` from the user's balance, and uses the parts that expire first. Returns the id
 * of the new row in `bills`. Throws if the balance is too low.
 */
export function charge(context: BackendContext, userId: string, title: string, amount: number) {
  return context.db.transaction(() => {
    requireSufficientBalance(context, userId, amount);
    const bill = recordBalanceChange(context, userId, title, -amount, context.now());
    let unpaidAmount = amount;
    for (const { id, left } of readExpiringAmounts(context, userId)) {
      const usedAmount = Math.min(unpaidAmount, left);
      if (usedAmount <= 0) continue;
      unpaidAmount -= usedAmount;
      context.db
        .prepare('INSERT INTO timed_spending (bill_id, grant_id, amount) VALUES (?, ?, ?)')
        .run(bill, id, usedAmount);
    }
    return bill;
  })();
}

/** Refunds a charge by deleting its bill, because the balance is the sum of all bills. */
export const refundCharge = ({ db }: BackendContext, id: number | bigint) =>
  db.prepare('DELETE FROM bills WHERE id = ?').run(id);
