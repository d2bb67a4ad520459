import { getSessionSignal, memoizeUntilSignOut } from '@/core/events';
import { atomStore, createPersistedAtom, STORAGE_KEYS } from '@/core/state';
import { createId } from '@/platform/ids';
import { hasBrowserTabLock } from '@/store';
import type { GenerateOptions, ReplyOutcome } from '../types';

/*
 * How the app avoids paying twice for a reply:
 *
 * Each request for a reply is an order with an idempotency key, and the server charges for a key
 * only once. The app stores the key before it sends the order, and uses it for all further attempts
 * until the order is completed or has failed for good. There are two lists of keys:
 *
 * - Owed replies (`src/chat/session/replies/pendingReplies.ts`) are first replies to a message. The
 *   app requests them again until they arrive, also after a restart or another sign-in.
 * - Retry orders (this file) are for replies that replace an earlier reply. The earlier reply stays
 *   in the chat, so the app repeats a failed request only if the user asks for it.
 *
 * Both kinds of orders stay stored after a sign-out, so that the user gets the paid replies after
 * the next sign-in.
 */

/**
 * The outcomes that complete an order, because the model has responded, even if the chat shows no
 * new message.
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

/** The request for a new reply that replaces an earlier reply to the same message. */
interface ReplyRegenerationRequest {
  questionId: string;
  /** The idempotency key. Repeated requests with the same key cost money only once. */
  key: string;
}

/**
 * The unfinished request for a new reply that replaces an earlier one, by chat id. If the request
 * is interrupted and the user tries again, the app repeats this request, so that the user does not
 * pay twice.
 */
const unfinishedRegenerationRequestsAtom = createPersistedAtom<
  Record<string, ReplyRegenerationRequest>
>(STORAGE_KEYS.UNHEARD_RETRIES, {});

/**
 * Returns the idempotency keys of the requests that are in progress. A stored request whose key is
 * missing here was interrupted, for example by a crash, so the app can repeat the request.
 */
const getIdempotencyKeysInUse = memoizeUntilSignOut(() => new Set<string>());

/**
 * Requests another reply to a message of the user. If an earlier request for this message was
 * interrupted, uses its idempotency key again, so that the user does not pay twice.
 */
export async function regenerateReplyWithoutPayingTwice(
  chatId: string,
  questionId: string,
  requestReply: (
    options: Pick<GenerateOptions, 'idempotencyKey' | 'onJob' | 'onStored'>,
  ) => Promise<ReplyOutcome>,
): Promise<void> {
  const signal = getSessionSignal();
  const idempotencyKeysInUse = getIdempotencyKeysInUse();
  const unfinished = atomStore.get(unfinishedRegenerationRequestsAtom)[chatId];
  const canContinue =
    unfinished?.questionId === questionId && !idempotencyKeysInUse.has(unfinished.key);
  const order = canContinue ? unfinished : { questionId, key: createId() };
  idempotencyKeysInUse.add(order.key);
  let outcome: ReplyOutcome;
  try {
    outcome = await requestReply({
      idempotencyKey: order.key,
      onJob(state) {
        // Store the order before the request is sent. If the app crashes after that, the next retry
        // uses the same key, and the user does not pay again.
        if (state !== 'ended') storeReplyRegenerationRequest(chatId, order);
      },
      // Remove the stored request as soon as its reply is stored. Otherwise, after a crash, the app
      // would repeat this request and get the same reply again.
      onStored: () => removeReplyRegenerationRequest(chatId, order),
    });
  } finally {
    idempotencyKeysInUse.delete(order.key);
  }
  // If the server has finished the order without a reply, `onStored` was not called, so remove the
  // order here. After a sign-out, or if another tab has taken over the chats, keep the order. The
  // next attempt continues the order, so that the user does not pay twice.
  const isHandedOver = signal.aborted || !hasBrowserTabLock();
  if (!isHandedOver && isFinalReplyOutcome(outcome)) removeReplyRegenerationRequest(chatId, order);
}

const storeReplyRegenerationRequest = (chatId: string, order: ReplyRegenerationRequest): void =>
  atomStore.set(unfinishedRegenerationRequestsAtom, (orders) => ({ ...orders, [chatId]: order }));

const removeReplyRegenerationRequest = (chatId: string, { key }: ReplyRegenerationRequest): void =>
  atomStore.set(unfinishedRegenerationRequestsAtom, (orders) =>
    Object.fromEntries(
      Object.entries(orders).filter(([id, order]) => id !== chatId || order.key !== key),
    ),
  );
