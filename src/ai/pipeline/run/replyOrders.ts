import { persistedAtom, STORAGE_KEYS, store } from '@/core/state';
import { createId } from '@/platform/ids';
import type { ReplyOutcome } from '../types';

/*
 * How the app avoids paying twice for a reply:
 *
 * Each request for a reply is an order with an idempotency key, and the server charges for a key only
 * once. The app stores the key before it sends the order, and uses it for all further attempts until
 * the order is over (`isOrderOver`). There are two lists of keys:
 *
 * - Owed replies (`src/chat/session/replies/dueReplies.ts`) are first replies to a message. The app
 *   requests them again until they arrive, also after a restart or another sign-in.
 * - Retry orders (this file) are for replies that replace an earlier reply. The earlier reply stays
 *   in the chat, so the app repeats a failed request only if the user asks for it. A sign-out deletes
 *   these orders.
 */

/**
 * Outcomes after which a repeated request with the same idempotency key would return no other
 * reply.
 */
type FinalReplyOutcome =
  | { kind: 'replied' }
  | { kind: 'blockedUser' }
  | { kind: 'storyModeChanged' }
  | { kind: 'cancelled' | 'failed'; jobState: 'ended' };

/**
 * Whether the order is completed or has failed for good. Another reply then needs a new order with
 * a new idempotency key.
 */
export function isOrderOver(outcome: ReplyOutcome): outcome is FinalReplyOutcome {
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

/** An order for a reply that replaces an earlier one. */
export interface RetryOrder {
  questionId: string;
  /** The idempotency key. */
  key: string;
}

/**
 * The last unfinished retry order of each chat, by chat id. The user may have paid for the order,
 * but has not received the reply yet.
 */
const openRetryOrdersAtom = persistedAtom<Record<string, RetryOrder>>(
  STORAGE_KEYS.UNHEARD_RETRIES,
  {},
);

/** Idempotency keys of the orders whose requests are in progress. Empty after a restart. */
const activeRetryKeys = new Set<string>();

/**
 * Returns the chat's stored order if it is for the same question and not in progress. Otherwise
 * creates a new order. Call `endRetryAttempt` after the attempt.
 */
export function beginRetryAttempt(chatId: string, questionId: string): RetryOrder {
  const open = store.get(openRetryOrdersAtom)[chatId];
  const canContinue = open?.questionId === questionId && !activeRetryKeys.has(open.key);
  const order = canContinue ? open : { questionId, key: createId() };
  activeRetryKeys.add(order.key);
  return order;
}

export function endRetryAttempt({ key }: RetryOrder): void {
  activeRetryKeys.delete(key);
}

export const storeRetryOrder = (chatId: string, order: RetryOrder): void =>
  store.set(openRetryOrdersAtom, (orders) => ({ ...orders, [chatId]: order }));

export const removeRetryOrder = (chatId: string, { key }: RetryOrder): void =>
  store.set(openRetryOrdersAtom, (orders) =>
    Object.fromEntries(
      Object.entries(orders).filter(([id, order]) => id !== chatId || order.key !== key),
    ),
  );
