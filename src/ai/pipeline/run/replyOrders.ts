import { createPerSessionGetter, getSessionSignal } from '@/core/events';
import { persistedAtom, STORAGE_KEYS, store } from '@/core/state';
import { createId } from '@/platform/ids';
import { hasChatsLock } from '@/store';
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
 *   in the chat, so the app repeats a failed request only if the user asks for it.
 *
 * Both kinds of orders stay stored after a sign-out, so that the user gets the paid replies after
 * the next sign-in.
 */

/** The outcomes after which the model has written a reply. */
const OUTCOME_KINDS_WITH_REPLY = ['replied', 'blockedUser', 'storyModeChanged'] as const;

type FinalReplyOutcome =
  | { kind: (typeof OUTCOME_KINDS_WITH_REPLY)[number] }
  | { kind: 'cancelled' | 'failed'; jobState: 'ended' };

/**
 * Whether the request for a reply is completed or has failed for good. A request with the same
 * idempotency key would return the same reply again, so the next request needs a new key.
 */
export function isFinalReplyOutcome(outcome: ReplyOutcome): outcome is FinalReplyOutcome {
  const isAnswered = OUTCOME_KINDS_WITH_REPLY.some((kind) => kind === outcome.kind);
  const hasJobEnded = 'jobState' in outcome && outcome.jobState === 'ended';
  return isAnswered || hasJobEnded;
}

/** The request for a new reply that replaces an earlier reply to the same message. */
interface ReplyRetryOrder {
  questionId: string;
  /** The idempotency key. */
  key: string;
}

/**
 * The last unfinished request for another reply (retry order) in each chat, by chat id. The user
 * may have paid for this reply, but has not received it yet.
 */
const unfinishedRetryOrdersAtom = persistedAtom<Record<string, ReplyRetryOrder>>(
  STORAGE_KEYS.UNHEARD_RETRIES,
  {},
);

/**
 * Returns the idempotency keys of the orders whose requests are in progress. Empty after a restart
 * or another sign-in.
 */
const getActiveIdempotencyKeys = createPerSessionGetter(() => new Set<string>());

/**
 * Requests another reply to a message of the user. If an earlier request for this message is
 * unfinished, repeats it with the same idempotency key, so that the user does not pay again.
 * `requestReply` must pass its options on to the reply pipeline.
 */
export async function placeReplyRetryOrder(
  chatId: string,
  questionId: string,
  requestReply: (
    options: Pick<GenerateOptions, 'idempotencyKey' | 'onJob' | 'onStored'>,
  ) => Promise<ReplyOutcome>,
): Promise<void> {
  const signal = getSessionSignal();
  const activeIdempotencyKeys = getActiveIdempotencyKeys();
  const unfinished = store.get(unfinishedRetryOrdersAtom)[chatId];
  const canContinue =
    unfinished?.questionId === questionId && !activeIdempotencyKeys.has(unfinished.key);
  const order = canContinue ? unfinished : { questionId, key: createId() };
  activeIdempotencyKeys.add(order.key);
  let outcome: ReplyOutcome;
  try {
    outcome = await requestReply({
      idempotencyKey: order.key,
      onJob(state) {
        // Store the order before the request is sent. If the app crashes after that, the next retry
        // uses the same key, and the user does not pay again.
        if (state !== 'ended') storeRetryOrder(chatId, order);
      },
      // Remove the order as soon as the reply is stored. If the app crashes after that, the next
      // retry must not return the same reply again.
      onStored: () => removeRetryOrder(chatId, order),
    });
  } finally {
    activeIdempotencyKeys.delete(order.key);
  }
  // Also remove orders that were refused or have failed for good, for which `onStored` is not called.
  // But keep the order after a sign-out, or if another browser tab has taken over the chats. A retry
  // after the next sign-in or in that tab continues the order, so the user does not pay again.
  const isHandedOver = signal.aborted || !hasChatsLock();
  if (!isHandedOver && isFinalReplyOutcome(outcome)) removeRetryOrder(chatId, order);
}

const storeRetryOrder = (chatId: string, order: ReplyRetryOrder): void =>
  store.set(unfinishedRetryOrdersAtom, (orders) => ({ ...orders, [chatId]: order }));

const removeRetryOrder = (chatId: string, { key }: ReplyRetryOrder): void =>
  store.set(unfinishedRetryOrdersAtom, (orders) =>
    Object.fromEntries(
      Object.entries(orders).filter(([id, order]) => id !== chatId || order.key !== key),
    ),
  );
