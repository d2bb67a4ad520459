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
 * Both lists stay stored after a sign-out, so that the user gets the paid replies after the next
 * sign-in.
 */

interface RetryOrder {
  /** The id of the user's message that the reply answers. */
  questionId: string;
  /** The idempotency key. */
  key: string;
}

/**
 * The orders that have not ended. Orders from earlier versions of the app are stored by chat id, all
 * others by idempotency key.
 */
const retryOrdersAtom = createPersistedAtom<Record<string, RetryOrder>>(
  STORAGE_KEYS.UNFINISHED_RETRY_ORDERS,
  {},
);

/** The retries in progress, by the id of the question. */
const getRetriesInProgress = memoizeUntilSignOut(() => new Map<string, Promise<void>>());

type RequestReply = (
  orderOptions: Pick<GenerateOptions, 'idempotencyKey' | 'onStored'>,
) => Promise<ReplyOutcome>;

/**
 * Calls `requestReply` to get another reply to one of the user's messages, which costs money. While
 * such a reply is in progress, returns its promise instead. If an earlier order for the message was
 * interrupted, repeats that order.
 */
export function retryReplyWithoutPayingTwice(
  questionId: string,
  requestReply: RequestReply,
): Promise<void> {
  const retries = getRetriesInProgress();
  const retryInProgress = retries.get(questionId);
  if (retryInProgress) return retryInProgress;
  const end = () => {
    if (retries.get(questionId) === retry) retries.delete(questionId);
  };
  // End the retry as soon as its reply is stored, because the user can then ask for another reply.
  // `requestReply` may resolve much later, after it has also stored the role's new memories.
  const retry = placeOrder(questionId, requestReply, end).finally(end);
  retries.set(questionId, retry);
  return retry;
}

async function placeOrder(
  questionId: string,
  requestReply: RequestReply,
  onStored: () => void,
): Promise<void> {
  const signal = getSessionSignal();
  const { key } = findInterruptedOrder(questionId) ?? storeNewOrder(questionId);
  const outcome = await requestReply({
    idempotencyKey: key,
    // Delete the order as soon as its reply is stored, not when `requestReply` resolves. After a
    // crash in between, the next retry would get the same reply again.
    onStored() {
      deleteOrder(key);
      onStored();
    },
  });
  // After a sign-out, or if another tab has taken over the chats, keep the order, so that the next
  // retry repeats it.
  const isHandedOver = signal.aborted || !hasChatDatabaseLock();
  // Also delete an order that has ended without messages.
  if (!isHandedOver && isFinalReplyOutcome(outcome)) deleteOrder(key);
}

const findInterruptedOrder = (questionId: string): RetryOrder | undefined =>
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
