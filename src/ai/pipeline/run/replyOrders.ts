import { getSessionSignal, memoizeUntilSignOut } from '@/core/events';
import { atomStore, createPersistedAtom, STORAGE_KEYS } from '@/core/state';
import { createId } from '@/platform/ids';
import { hasChatDatabaseLock } from '@/store';
import type { GenerateOptions, ReplyOutcome } from '../types';

/*
 * How the app avoids paying twice for a reply:
 *
 * Each request for a reply is an order with an idempotency key, and the server charges for a key
 * only once. The app stores the key before it sends the order, and uses it for all further attempts
 * until the order is completed or has failed for good. There are two lists of keys:
 *
 * - Pending replies (`src/chat/session/replies/pendingReplies.ts`) are first replies to a message. The
 *   app requests them again until they arrive, also after a restart or another sign-in.
 * - Retry orders (this file) are for replies that replace an earlier reply. The earlier reply stays
 *   in the chat, so the app repeats a failed request only if the user asks for it.
 *
 * Both kinds of orders stay stored after a sign-out, so that the user gets the paid replies after
 * the next sign-in.
 */

/**
 * The outcomes in which the AI has responded to an order (a paid request for a reply). The order is
 * then finished, even if the chat shows no new message.
 */
const REPLY_OUTCOMES_WITH_AI_RESPONSE = ['replied', 'blockedUser', 'storyModeChanged'] as const;

type FinalReplyOutcome =
  | { kind: (typeof REPLY_OUTCOMES_WITH_AI_RESPONSE)[number] }
  | { kind: 'cancelled' | 'failed'; jobState: 'ended' };

/**
 * Whether the order (the paid request) for a reply has ended. The next order then needs a new
 * idempotency key, because the server returns the same result for the same key.
 */
export function isFinalReplyOutcome(outcome: ReplyOutcome): outcome is FinalReplyOutcome {
  const isAnswered = REPLY_OUTCOMES_WITH_AI_RESPONSE.some((kind) => kind === outcome.kind);
  const hasJobEnded = 'jobState' in outcome && outcome.jobState === 'ended';
  return isAnswered || hasJobEnded;
}

/** An order (a paid request) for a reply that replaces an earlier reply to the same message. */
interface ReplyRetry {
  /** The id of the user's message that the reply answers. */
  questionId: string;
  /** The idempotency key. */
  key: string;
}

/**
 * The unfinished orders (paid requests) for replies that replace an earlier reply. The keys are the
 * idempotency keys, or chat ids for orders from earlier versions of the app.
 */
const unfinishedReplyRetriesAtom = createPersistedAtom<Record<string, ReplyRetry>>(
  STORAGE_KEYS.UNFINISHED_RETRY_ORDERS,
  {},
);

/**
 * Returns the idempotency keys of the orders (paid requests) that are in progress. All other stored
 * orders were interrupted, and can be repeated.
 */
const getRunningReplyRetryKeys = memoizeUntilSignOut(() => new Set<string>());

/**
 * Requests another reply to one of the user's messages, which costs money. If an earlier request
 * for this message was interrupted, repeats that request with the same idempotency key, so that the
 * user does not pay twice.
 */
export async function retryReplyWithoutPayingTwice(
  questionId: string,
  requestReply: (
    options: Pick<GenerateOptions, 'idempotencyKey' | 'onStored'>,
  ) => Promise<ReplyOutcome>,
): Promise<void> {
  const signal = getSessionSignal();
  const runningOrderKeys = getRunningReplyRetryKeys();
  const interruptedOrder = Object.values(atomStore.get(unfinishedReplyRetriesAtom)).find(
    (order) => order.questionId === questionId && !runningOrderKeys.has(order.key),
  );
  const order = interruptedOrder ?? { questionId, key: createId() };

  // Store the order before it is sent, in case the app crashes during the request.
  if (!interruptedOrder) storeReplyRetry(order);
  runningOrderKeys.add(order.key);
  try {
    const outcome = await requestReply({
      idempotencyKey: order.key,
      // Delete the order as soon as its reply is stored, not when `requestReply` resolves. After a
      // crash in between, the next retry would get the same reply again.
      onStored: () => deleteReplyRetry(order),
    });
    // After a sign-out, or if another tab has taken over the chats, keep the stored order. The next
    // request for this reply then repeats the order, so that the user does not pay twice.
    const isHandedOver = signal.aborted || !hasChatDatabaseLock();
    // If a reply was stored, `onStored` has already deleted the order. Also delete an order that
    // has ended without a reply.
    if (!isHandedOver && isFinalReplyOutcome(outcome)) deleteReplyRetry(order);
  } finally {
    runningOrderKeys.delete(order.key);
  }
}

const storeReplyRetry = (order: ReplyRetry): void =>
  atomStore.set(unfinishedReplyRetriesAtom, (orders) => ({ ...orders, [order.key]: order }));

const deleteReplyRetry = ({ key }: ReplyRetry): void =>
  atomStore.set(unfinishedReplyRetriesAtom, (orders) =>
    Object.fromEntries(Object.entries(orders).filter(([, order]) => order.key !== key)),
  );
