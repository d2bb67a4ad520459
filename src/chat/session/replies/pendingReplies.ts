import { hasThisDeviceReceivedReply } from '@/ai';
import { memoizeUntilSignOut } from '@/core/events';
import type { LocalMessage } from '@/model';
import { createId } from '@/platform/ids';
import { hasChatDatabaseLock } from '@/store';
import {
  changePendingReplies,
  getPendingReplies,
  loadStoredReplies,
  type PendingReply,
} from './pendingReplyStorage';
import { allowReplyRetry, getReplyState } from './replyStates';

export type { PendingReply } from './pendingReplyStorage';

/*
 * The replies that the user is still waiting for ("pending replies"), in 1:1 chats and in groups. A
 * reply is pending from the moment it is requested until it is stored. The record survives restarts
 * and sign-outs, since the app may be closed while a reply is being written. If the record were
 * lost, the reply would never come; if it stayed for too long, the reply would come twice.
 *
 * `replyAttempts.ts` requests these replies. `src/ai/pipeline/run/replyOrders.ts` describes how this
 * record avoids paying twice.
 */

/** Ids of replies that became pending in this session. */
const getNewReplyIds = memoizeUntilSignOut(() => new Set<string>());

/** Whether the app has already requested the reply. The user may then have paid for it. */
export const isPossiblyPaid = ({ isOrdered, jobId }: PendingReply): boolean =>
  Boolean(isOrdered || jobId);

/**
 * Loads the replies to this chat that were still pending when the app was closed or the user signed
 * out. Drops replies that this device has already received. Never rejects.
 */
export async function loadPendingReplies(chatId: string): Promise<void> {
  await loadStoredReplies();
  // Without this lock, another browser tab uses the database and requests the replies.
  if (!hasChatDatabaseLock()) return;
  const isFromEarlierSession = ({ id }: PendingReply) => !getNewReplyIds().has(id);
  const removeIfArrived = async ({ id, jobId, messageId }: PendingReply) => {
    const hasArrived = await hasThisDeviceReceivedReply(jobId ?? messageId);
    if (hasArrived) removePendingReply(chatId, id);
  };
  const unchecked = getPendingReplies(chatId).filter(
    (reply) => isFromEarlierSession(reply) && getReplyState(reply.id) === 'due',
  );
  await Promise.all(unchecked.map(removeIfArrived));
}

/**
 * Records that the user is waiting for a reply to the last user message in the list. The reply also
 * covers earlier messages without a reply. Can be called before `loadPendingReplies`.
 */
export function recordPendingReply(chatId: string, messages: LocalMessage[]): void {
  const message = findLastUserMessage(messages);
  if (!message) return;
  const { id: messageId, createdAt: messageTime } = message;
  const known = getPendingReplies(chatId).filter((reply) => reply.messageId === messageId);
  if (known.length > 0) {
    known.forEach(({ id }) => allowReplyRetry(id));
    return;
  }
  const reply = { id: createId(), messageId, messageTime };
  getNewReplyIds().add(reply.id);
  changePendingReplies(chatId, (replies) => addPendingReply(replies, reply));
}

const findLastUserMessage = (messages: LocalMessage[]): LocalMessage | undefined =>
  messages.findLast(({ role }) => role === 'user');

/**
 * Adds a pending reply, and removes pending replies to older messages. After an hour with a bad
 * connection, the role then replies once, not twenty times.
 */
function addPendingReply(
  replies: PendingReply[],
  added: PendingReply & { messageTime: number },
): PendingReply[] {
  // `changePendingReplies` may call this function again after it has loaded the stored records.
  // These may already contain a pending reply to the same message.
  if (replies.some(({ messageId }) => messageId === added.messageId)) return replies;
  const isStillNeeded = (reply: PendingReply) =>
    // A `jobId` proves that the server has received the request. `isOrdered` does not, because it
    // is set before the request is sent.
    Boolean(reply.jobId) ||
    getReplyState(reply.id) === 'fetching' ||
    // The added reply replaces only replies to older messages. Moderation may have approved a newer
    // message first.
    (reply.messageTime ?? 0) > added.messageTime;
  return [...replies.filter(isStillNeeded), added];
}

/**
 * Whether the reply to the user's last message was requested but has not arrived yet. The app must
 * then fetch this reply instead of requesting another one, which would cost money again.
 */
export function isReplyPending(chatId: string, messages: LocalMessage[]): boolean {
  const lastMessageId = findLastUserMessage(messages)?.id;
  return getPendingReplies(chatId).some(
    (reply) =>
      reply.messageId === lastMessageId &&
      (isPossiblyPaid(reply) || getReplyState(reply.id) === 'fetching'),
  );
}

/** Removes a reply from the record, because it is stored or no longer wanted. */
export const removePendingReply = (chatId: string, id: string): void =>
  changePendingReplies(chatId, (replies) => replies.filter((reply) => reply.id !== id));

/**
 * Stops the app from requesting replies to this message. Call this when the message is recalled or
 * deleted, or has a newer reply.
 */
export const cancelPendingRepliesTo = (chatId: string, messageId: string): void =>
  changePendingReplies(chatId, (replies) =>
    replies.filter((reply) => reply.messageId !== messageId),
  );

/**
 * Cancels all replies that the user is still waiting for in a chat. Call this when the chat is
 * cleared.
 */
export const cancelAllPendingReplies = (chatId: string): void =>
  changePendingReplies(chatId, () => []);
