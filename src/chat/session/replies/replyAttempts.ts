import { hasThisDeviceReceivedReply, isMessageReadyForAi } from '@/ai';
import type { LocalMessage } from '@/model';
import type { ReplyRetryDecision } from './decideReplyRetry';
import { isFromEarlierSession, isPossiblyPaid, removePendingReply } from './pendingReplies';
import { getPendingReplies, type PendingReply } from './pendingReplyStorage';
import { allowReplyRetry, getReplyState, setReplyState } from './replyStates';

/*
 * Attempts to get the pending replies of a chat. `getDueRepliesAndMarkAsFetching` or
 * `getNewRepliesAndMarkAsFetching` begins an attempt for each reply that it returns, and
 * `recordWhetherReplyNeedsRetry` ends the attempt. In between, the app does not request the same
 * reply again.
 *
 * `fetchPendingReply` makes the attempts in 1:1 chats, and `fetchPendingGroupReply` in groups.
 */

/**
 * Begins an attempt for each reply that the app must request now:
 * - The reply to the newest message, which also covers older messages. Removes the records of
 *   replies to older messages, so that the user pays only once.
 * - Replies for which the user may already have paid.
 */
export async function getDueRepliesAndMarkAsFetching(
  chatId: string,
  messages: LocalMessage[],
): Promise<PendingReply[]> {
  const idsWithJob = new Set(
    getPendingReplies(chatId).flatMap(({ jobId, messageId }) => (jobId ? messageId : [])),
  );
  const answerable = messages.filter(
    (message) => isMessageReadyForAi(message) || idsWithJob.has(message.id),
  );
  const due = getNewRepliesAndMarkAsFetching(chatId, answerable);
  const needed = omitRepliesToOlderMessages(due, answerable);
  const isReceived = await Promise.all(needed.map(hasAlreadyArrived));
  const missing = needed.filter((_, index) => !isReceived[index]);
  const obsolete = due.filter((reply) => !missing.includes(reply));
  obsolete.forEach(({ id }) => removePendingReply(chatId, id));
  return missing;
}

/**
 * Begins an attempt for each pending reply to `messages`, unless an attempt is in progress or the
 * last one has failed. Use this function only for replies that were just recorded. Older replies
 * may have arrived in the meantime, which `getDueRepliesAndMarkAsFetching` checks.
 */
export function getNewRepliesAndMarkAsFetching(
  chatId: string,
  messages: LocalMessage[],
): PendingReply[] {
  const messageIds = new Set(messages.map(({ id }) => id));
  const due = getPendingReplies(chatId).filter(
    ({ id, messageId }) => getReplyState(id) === 'due' && messageIds.has(messageId),
  );
  due.forEach(({ id }) => setReplyState(id, 'fetching'));
  return due;
}

/** Keeps the reply to the newest message, and replies for which the user may already have paid. */
function omitRepliesToOlderMessages(
  replies: PendingReply[],
  messages: LocalMessage[],
): PendingReply[] {
  const unpaid = replies.filter((reply) => !isPossiblyPaid(reply));
  const newestMessage = messages.findLast(({ id }) =>
    unpaid.some(({ messageId }) => messageId === id),
  );
  // If the app was reloaded twice in a short time, the reply to the newest message may be recorded
  // twice. Keep only the last record.
  const newest = unpaid.findLast(({ messageId }) => messageId === newestMessage?.id);
  return replies.filter((reply) => reply === newest || isPossiblyPaid(reply));
}

/** Whether the reply arrived just before the app was closed or the user signed out. */
const hasAlreadyArrived = async (reply: PendingReply): Promise<boolean> =>
  isFromEarlierSession(reply) && hasThisDeviceReceivedReply(reply.jobId ?? reply.messageId);

/**
 * Ends an attempt to get a reply. `decision` says whether the user or the app may request the reply
 * again. An attempt of an earlier session must not call this, because the current session may
 * already be fetching the same reply.
 */
export function recordWhetherReplyNeedsRetry(
  chatId: string,
  id: string,
  decision: ReplyRetryDecision,
): void {
  switch (decision) {
    case 'settled':
      removePendingReply(chatId, id);
      break;
    case 'retryByUser':
      setReplyState(id, 'failed');
      break;
    case 'retryByApp':
      setReplyState(id, 'due');
      break;
  }
}

/**
 * Allows the app to request the chat's failed replies again. Called when the user leaves the chat.
 */
export const allowReplyRetries = (chatId: string): void =>
  getPendingReplies(chatId).forEach(({ id }) => allowReplyRetry(id));
