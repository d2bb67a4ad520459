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
 * Returns the pending replies that the app must request now: replies that may be paid already, and
 * the reply to the newest message, which also covers older messages. Removes all other "due"
 * replies to `messages`, which have arrived already or would cost extra money.
 */
export async function getDueRepliesAndMarkAsFetching(
  chatId: string,
  messages: LocalMessage[],
): Promise<PendingReply[]> {
  // If the server is already writing the reply to a message, include the message, even if its image
  // or recording could not be converted to text. The app then only has to fetch the reply.
  const repliesWithJob = getPendingReplies(chatId).filter(({ jobId }) => jobId);
  const idsWithJob = new Set(repliesWithJob.map(({ messageId }) => messageId));
  const answerable = messages.filter(
    (message) => isMessageReadyForAi(message) || idsWithJob.has(message.id),
  );
  const due = getNewRepliesAndMarkAsFetching(chatId, answerable);
  const newest = findReplyToNewestMessage(due, answerable);
  const needed = due.filter((reply) => reply === newest || isPossiblyPaid(reply));
  const arrived = await findArrivedReplies(needed);
  const missing = needed.filter((reply) => !arrived.has(reply));
  const obsolete = due.filter((reply) => !missing.includes(reply));
  obsolete.forEach(({ id }) => removePendingReply(chatId, id));
  return missing;
}

/**
 * Unlike `getDueRepliesAndMarkAsFetching`, does not check whether the role has already replied. So
 * call this only for pending replies that were just recorded.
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

/** Ignores replies that may already be paid for, because the caller requests them anyway. */
function findReplyToNewestMessage(
  replies: PendingReply[],
  messages: LocalMessage[],
): PendingReply | undefined {
  const unpaid = replies.filter((reply) => !isPossiblyPaid(reply));
  const newestMessage = messages.findLast(({ id }) =>
    unpaid.some(({ messageId }) => messageId === id),
  );
  // If the app was reloaded twice in a short time, the reply to the newest message may be recorded
  // twice. Use only the last record.
  return unpaid.findLast(({ messageId }) => messageId === newestMessage?.id);
}

/** Finds replies that arrived just before the app was closed or the user signed out. */
async function findArrivedReplies(replies: PendingReply[]): Promise<Set<PendingReply>> {
  const arrived = new Set<PendingReply>();
  const checkReply = async (reply: PendingReply) => {
    const hasArrived = await hasThisDeviceReceivedReply(reply.jobId ?? reply.messageId);
    if (hasArrived) arrived.add(reply);
  };
  await Promise.all(replies.filter(isFromEarlierSession).map(checkReply));
  return arrived;
}

/**
 * Records the result of an attempt to get a reply. Do not call this if the user has signed out
 * meanwhile: after the next sign-in, the app may already be fetching the same reply.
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
