import { getSessionSignal, memoizeUntilSignOut } from '@/core/events';
import { atomStore, createPersistedAtom, STORAGE_KEYS } from '@/core/state';
import { createId } from '@/platform/ids';
import { hasChatDatabaseLock } from '@/store';
import type { GenerateOptions, ReplyOutcome } from '../types';
import { isFinalReplyOutcome } from './isFinalReplyOutcome';

/*
 * How the app avoids paying twice for a reply:
 *
 * Each paid request for a reply is an order with an idempotency key, and the server charges only
 * once for each key. The app stores the key before it sends the order, and uses the key for all
 * further attempts until the order has ended. There are two lists of keys:
 *
 * - Pending replies (`src/chat/session/replies/pendingReplies.ts`) are first replies to a message.
 *   The app requests them again until they arrive, also after a restart or another sign-in.
 * - Retry orders (this file) are for replies that replace an earlier reply. The earlier reply stays
 *   in the chat, so the app repeats a failed order only if the user asks for it.
 *
 * Signing out deletes neither list. At the next sign-in, the user still gets the replies that are
 * already paid for.
 */

interface RetryOrder {
  /** The id of the user's message that the reply answers. */
  questionId: string;
  /** The idempotency key. */
  key: string;
}

/**
 * The paid requests ("orders") that are not finished yet, keyed by idempotency key. Requests from
 * earlier app versions are keyed by chat id.
 */
const retryOrdersAtom = createPersistedAtom<Record<string, RetryOrder>>(
  STORAGE_KEYS.UNFINISHED_RETRY_ORDERS,
  {},
);

/** The requests in progress in this session, by idempotency key. */
const getRunningRequests = memoizeUntilSignOut(() => new Map<string, Promise<void>>());

type RequestReply = (
  orderOptions: Pick<GenerateOptions, 'idempotencyKey' | 'onStored'>,
) => Promise<ReplyOutcome>;

/**
 * Requests another reply to one of the user's messages. If an earlier request is unfinished, waits
 * for it or repeats it with the same idempotency key, so that the user pays only once.
 */
export function retryReplyWithoutPayingTwice(
  questionId: string,
  requestReply: RequestReply,
): Promise<void> {
  const { key } = findUnfinishedOrder(questionId) ?? storeNewOrder(questionId);
  const runningRequests = getRunningRequests();
  const runningRequest = runningRequests.get(key);
  if (runningRequest) return runningRequest;
  const request = sendOrder(key, requestReply).finally(() => runningRequests.delete(key));
  runningRequests.set(key, request);
  return request;
}

async function sendOrder(key: string, requestReply: RequestReply): Promise<void> {
  const signal = getSessionSignal();
  const outcome = await requestReply({
    idempotencyKey: key,
    // Delete the order as soon as the reply is stored, because with the old key, a retry would only
    // return the same reply. `requestReply` may resolve much later.
    onStored: () => deleteOrder(key),
  });
  // After a sign-out, or if another browser tab has taken over the chats, keep the idempotency key,
  // so that the next retry repeats this request without a second payment.
  const isHandedOver = signal.aborted || !hasChatDatabaseLock();
  // After the request has ended, its idempotency key would only return the same result again. So
  // delete the key, and the next retry creates a new key.
  if (!isHandedOver && isFinalReplyOutcome(outcome)) deleteOrder(key);
}

const findUnfinishedOrder = (questionId: string): RetryOrder | undefined =>
  Object.values(atomStore.get(retryOrdersAtom)).find((order) => order.questionId === questionId);

function storeNewOrder(questionId: string): RetryOrder {
  const order = { questionId, key: createId() };
  atomStore.set(retryOrdersAtom, (orders) => ({ ...orders, [order.key]: order }));
  return order;
}

const deleteOrder = (key: string): void =>
  atomStore.set(retryOrdersAtom, (orders) =>
    Object.fromEntries(Object.entries(orders).filter(([, order]) => order.key !== key)),
  );
