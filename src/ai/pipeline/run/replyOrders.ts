import { persistedAtom, STORAGE_KEYS, store } from '@/core/state';
import { createId } from '@/platform/ids';
import type { ReplyOutcome } from '../types';

/*
 * How the app avoids paying twice for a reply:
 *
 * Each reply is ordered with an idempotency key, and the server charges for a key only once. The
 * key is stored before the order is sent, and used for every further attempt until the order is
 * over (`isOrderOver`). There are two records of such keys, since different sides ask again:
 *
 * - Owed replies (`src/chat/session/replies/dueReplies.ts`): the first reply to a message. The app
 *   itself asks again until the reply arrives, also after a restart or a sign-out.
 * - Retry orders (this file): a reply that replaces an earlier one. The user still has the earlier
 *   reply, so only the next retry by the user asks again. They end with a sign-out.
 */

/** Outcomes after which the key of an order can bring no other reply. */
type FinalOutcome =
  | { kind: 'replied' }
  | { kind: 'blockedUser' }
  | { kind: 'storyModeChanged' }
  | { kind: 'cancelled' | 'failed'; jobState: 'ended' };

/** Whether another reply needs a new order, with a new idempotency key. */
export function isOrderOver(outcome: ReplyOutcome): outcome is FinalOutcome {
  switch (outcome.kind) {
    case 'replied':
    case 'blockedUser':
    case 'storyModeChanged':
      return true;
    case 'cancelled':
    case 'failed':
      return outcome.jobState === 'ended';
    default:
      return false;
  }
}

/** The order of a reply that is to replace an earlier one. */
export interface RetryOrder {
  questionId: string;
  /** The idempotency key. */
  key: string;
}

/** By chat, the last order that may be paid for and has brought no reply yet. */
const openOrdersAtom = persistedAtom<Record<string, RetryOrder>>(STORAGE_KEYS.UNHEARD_RETRIES, {});

/** Keys of the orders that are in progress. Empty after a restart. */
const activeKeys = new Set<string>();

/**
 * Returns the chat's open order if it is for the same question, or else a new one. While an order
 * is in progress, another retry gets an order of its own. Call `endRetryAttempt` after the attempt.
 */
export function beginRetryAttempt(chatId: string, questionId: string): RetryOrder {
  const open = store.get(openOrdersAtom)[chatId];
  const canContinue = open?.questionId === questionId && !activeKeys.has(open.key);
  const order = canContinue ? open : { questionId, key: createId() };
  activeKeys.add(order.key);
  return order;
}

export function endRetryAttempt({ key }: RetryOrder): void {
  activeKeys.delete(key);
}

export const storeRetryOrder = (chatId: string, order: RetryOrder): void =>
  store.set(openOrdersAtom, (orders) => ({ ...orders, [chatId]: order }));

export const removeRetryOrder = (chatId: string, { key }: RetryOrder): void =>
  store.set(openOrdersAtom, (orders) =>
    Object.fromEntries(
      Object.entries(orders).filter(([id, order]) => id !== chatId || order.key !== key),
    ),
  );
