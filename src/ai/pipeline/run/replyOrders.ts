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
 * The orders that have not ended yet. Read only the values of the record, because earlier app
 * versions used different keys. Each change is stored before `atomStore.set` returns.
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
  const session = getSessionSignal();
  const outcome = await requestReply({
    idempotencyKey: key,
    // Delete the order as soon as the reply is stored. `requestReply` may resolve much later, and a
    // retry in the meantime would repeat the order and get the same reply.
    onStored: () => deleteOrder(key),
  });
  // After a sign-out, or if another browser tab has taken over the chats, the reply was dropped. So
  // keep the order, and the next retry gets the reply without a second payment.
  const wasReplyDropped = session.aborted || !hasChatDatabaseLock();
  if (isFinalReplyOutcome(outcome) && !wasReplyDropped) deleteOrder(key);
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
