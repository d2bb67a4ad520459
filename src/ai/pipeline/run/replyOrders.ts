import { getSessionSignal } from '@/core/events';
import { persistedAtom, STORAGE_KEYS, store } from '@/core/state';
import { createId } from '@/platform/ids';
import { ownsChats } from '@/store';
import type { GenerateOptions, ReplyOutcome } from '../types';

/*
 * How the app avoids paying twice for a reply:
 *
 * Each request for a reply is an order with an idempotency key, and the server charges for a key
 * only once. The app stores the key before it sends the order, and uses it for all further attempts
 * until the order is completed or has failed for good. There are two lists of keys:
 *
 * - Owed replies (`src/chat/session/replies/owedReplies.ts`) are first replies to a message. The
 *   app requests them again until they arrive, also after a restart or another sign-in.
 * - Retry orders (this file) are for replies that replace an earlier reply. The earlier reply stays
 *   in the chat, so the app repeats a failed request only if the user asks for it. A sign-out
 *   deletes these orders.
 */

/**
 * Outcomes that are final. A request with the same idempotency key would return the same reply
 * again, so the next request needs a new key.
 */
type FinalReplyOutcome =
  | { kind: 'replied' }
  | { kind: 'blockedUser' }
  | { kind: 'storyModeChanged' }
  | { kind: 'cancelled' | 'failed'; jobState: 'ended' };

/**
 * Whether the request for a reply is completed or has failed for good. If so, the app needs a new
 * idempotency key to get another reply.
 */
export function isFinalReplyOutcome(outcome: ReplyOutcome): outcome is FinalReplyOutcome {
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

/** The request for a new reply that replaces an earlier reply to the same message. */
interface RetryOrder {
  questionId: string;
  /** The idempotency key. */
  key: string;
}

/**
 * The last unfinished request for another reply (retry order) in each chat, by chat id. The user
 * may have paid for this reply, but has not received it yet.
 */
const unfinishedRetryOrdersAtom = persistedAtom<Record<string, RetryOrder>>(
  STORAGE_KEYS.UNHEARD_RETRIES,
  {},
);

/** Idempotency keys of the orders whose requests are in progress. Empty after a restart. */
const activeRetryKeys = new Set<string>();

/**
 * Requests another reply to a message of the user. If an earlier request for this message is
 * unfinished, repeats it with the same idempotency key, so that the user does not pay again.
 * `requestReply` must pass its options on to the reply pipeline.
 */
export async function withRetryOrder(
  chatId: string,
  questionId: string,
  requestReply: (
    options: Pick<GenerateOptions, 'idempotencyKey' | 'onJob' | 'onStored'>,
  ) => Promise<ReplyOutcome>,
): Promise<void> {
  const signal = getSessionSignal();
  const open = store.get(unfinishedRetryOrdersAtom)[chatId];
  const canContinue = open?.questionId === questionId && !activeRetryKeys.has(open.key);
  const order = canContinue ? open : { questionId, key: createId() };
  activeRetryKeys.add(order.key);
  let outcome: ReplyOutcome;
  try {
    outcome = await requestReply({
      idempotencyKey: order.key,
      onJob(state) {
        // Store the order before the request is sent. If the app crashes after that, the next retry
        // uses the same key, and the user does not pay again.
        if (state !== 'ended') storeRetryOrder(chatId, order);
      },
      onStored: () => removeRetryOrder(chatId, order),
    });
  } finally {
    activeRetryKeys.delete(order.key);
  }
  // Keep an unfinished order if another browser tab has taken over the chats. A retry in that tab
  // continues the order, so the user does not pay again. After a sign-out, all orders are already
  // deleted.
  const isHandedOver = signal.aborted || !ownsChats();
  if (!isHandedOver && isFinalReplyOutcome(outcome)) removeRetryOrder(chatId, order);
}

const storeRetryOrder = (chatId: string, order: RetryOrder): void =>
  store.set(unfinishedRetryOrdersAtom, (orders) => ({ ...orders, [chatId]: order }));

const removeRetryOrder = (chatId: string, { key }: RetryOrder): void =>
  store.set(unfinishedRetryOrdersAtom, (orders) =>
    Object.fromEntries(
      Object.entries(orders).filter(([id, order]) => id !== chatId || order.key !== key),
    ),
  );
