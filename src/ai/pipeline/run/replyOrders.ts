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
 * The outcomes that mean that the AI has responded to the request for a reply. The request is then
 * complete, even if the chat shows no new message.
 */
const REPLY_OUTCOMES_WITH_AI_RESPONSE = ['replied', 'blockedUser', 'storyModeChanged'] as const;

type FinalReplyOutcome =
  | { kind: (typeof REPLY_OUTCOMES_WITH_AI_RESPONSE)[number] }
  | { kind: 'cancelled' | 'failed'; jobState: 'ended' };

/**
 * Whether the request for a reply is finished. The next request then needs a new idempotency key,
 * because the server returns the same result for the same key.
 */
export function isFinalReplyOutcome(outcome: ReplyOutcome): outcome is FinalReplyOutcome {
  const isAnswered = REPLY_OUTCOMES_WITH_AI_RESPONSE.some((kind) => kind === outcome.kind);
  const hasJobEnded = 'jobState' in outcome && outcome.jobState === 'ended';
  return isAnswered || hasJobEnded;
}

/** A paid request for a reply that replaces an earlier reply to the same message. */
interface PaidReplyRequest {
  /** The id of the user's message that the reply answers. */
  questionId: string;
  /** The idempotency key. Repeated requests with the same key cost money only once. */
  key: string;
}

/**
 * Unfinished requests for another version of a reply, by chat id. The user may already have paid
 * for such a request, so the next retry repeats the stored request instead of paying again.
 */
const unfinishedReplyRequestsAtom = createPersistedAtom<Record<string, PaidReplyRequest>>(
  STORAGE_KEYS.UNFINISHED_RETRY_ORDERS,
  {},
);

/**
 * Returns the keys of the paid requests for a reply that are in progress. If the key of a stored
 * request is missing here, the request was interrupted and can be repeated.
 */
const getRunningRequestKeys = memoizeUntilSignOut(() => new Set<string>());

/**
 * Requests another reply to a message of the user. If an earlier request for this message was
 * interrupted, uses its idempotency key again, so that the user does not pay twice.
 */
export async function retryReplyWithoutPayingTwice(
  chatId: string,
  questionId: string,
  requestReply: (
    options: Pick<GenerateOptions, 'idempotencyKey' | 'onJob' | 'onStored'>,
  ) => Promise<ReplyOutcome>,
): Promise<void> {
  const signal = getSessionSignal();
  const runningRequestKeys = getRunningRequestKeys();
  const unfinished = atomStore.get(unfinishedReplyRequestsAtom)[chatId];
  const wasInterrupted =
    unfinished?.questionId === questionId && !runningRequestKeys.has(unfinished.key);
  const order = wasInterrupted ? unfinished : { questionId, key: createId() };

  runningRequestKeys.add(order.key);
  try {
    const outcome = await requestReply({
      idempotencyKey: order.key,
      // `onJob` is called for the first time before the request is sent, so the order is already
      // stored if the app crashes during the request. The next attempt then uses the same order,
      // and the user does not pay twice.
      onJob(state) {
        if (state !== 'ended') storeUnfinishedReplyRequest(chatId, order);
      },
      // Delete the order as soon as its reply is stored, not when `requestReply` resolves. After a
      // crash in between, the next retry would get the same reply again.
      onStored: () => deleteUnfinishedReplyRequest(chatId, order),
    });
    // After a sign-out, or if another tab has taken over the chats, keep the order for the next
    // attempt.
    const isHandedOver = signal.aborted || !hasChatDatabaseLock();
    // `onStored` is not called for an order that has ended without a reply, so delete it here.
    if (!isHandedOver && isFinalReplyOutcome(outcome)) deleteUnfinishedReplyRequest(chatId, order);
  } finally {
    runningRequestKeys.delete(order.key);
  }
}

const storeUnfinishedReplyRequest = (chatId: string, order: PaidReplyRequest): void =>
  atomStore.set(unfinishedReplyRequestsAtom, (requests) => ({ ...requests, [chatId]: order }));

/** Deletes the order, unless a newer order of the same chat has replaced it. */
const deleteUnfinishedReplyRequest = (chatId: string, { key }: PaidReplyRequest): void =>
  atomStore.set(unfinishedReplyRequestsAtom, (requests) =>
    Object.fromEntries(
      Object.entries(requests).filter(([id, order]) => id !== chatId || order.key !== key),
    ),
  );
