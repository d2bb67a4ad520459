import { hasThisDeviceReceivedReply, isMessageReadyForAi } from '@/ai';
import { memoizeUntilSignOut } from '@/core/events';
import type { LocalMessage } from '@/model';
import { createId } from '@/platform/ids';
import type { ReplyRetryDecision } from './decideReplyRetry';
import { pendingReplyStore, type PendingReply } from './pendingReplyStorage';

export type { PendingReply };

/*
 * The replies that the user is still waiting for ("pending replies"), in 1:1 chats and in groups. A
 * reply is pending from the moment it is requested until it is stored. The record survives restarts
 * and sign-outs, since the app may be closed while a reply is being written. If the record were
 * lost, the reply would never come; if it stayed for too long, the reply would come twice.
 *
 * 1. `recordPendingReply` adds the record.
 * 2. `getDueRepliesAndMarkAsFetching` or `getNewRepliesAndMarkAsFetching` begins an attempt to get
 *    the reply.
 * 3. `markReplyAsRequested` stores what was ordered, so that later attempts do not order it again.
 * 4. `removePendingReply` removes the record as soon as the reply is stored.
 * 5. `recordWhetherReplyNeedsRetry` ends the attempt in any case.
 *
 * `fetchPendingReply` does steps 3 to 5 in 1:1 chats, and `PendingGroupReply` in groups.
 * `src/ai/pipeline/run/replyOrders.ts` describes how this record avoids paying twice.
 */

/**
 * Loads the replies that the user was still waiting for when the app was closed. Later calls return
 * the same promise. Never rejects.
 */
export const loadPendingReplies = (): Promise<void> => pendingReplyStore.load();

/**
 * Whether the app may request the reply:
 * - "due": yes.
 * - "fetching": no, because an attempt to get the reply is in progress.
 * - "failed": not until the user presses "Try again" or leaves the chat.
 */
type ReplyState = 'due' | 'fetching' | 'failed';

/**
 * What is known about the pending replies in this session. Not stored on the device: after a
 * restart or another sign-in, the app must request all these replies again.
 */
const getPendingRepliesState = memoizeUntilSignOut(() => ({
  /** The states by reply id. Replies without an entry are "due". */
  states: new Map<string, Exclude<ReplyState, 'due'>>(),
  /**
   * Ids of pending replies that were recorded in this session. A pending reply from an earlier
   * session may already be on the device, because it can arrive just before the app is closed. So
   * the app looks for such a reply before requesting it again.
   */
  newReplyIds: new Set<string>(),
}));

const getReplyState = ({ id }: PendingReply): ReplyState =>
  getPendingRepliesState().states.get(id) ?? 'due';

/** Whether the app has already requested the reply. The user may then have paid for it. */
export const isPossiblyPaid = ({ isOrdered, jobId }: PendingReply): boolean =>
  Boolean(isOrdered || jobId);

/**
 * Records that the user is waiting for a reply to the last user message in the list. The reply also
 * covers earlier messages without a reply.
 */
export function recordPendingReply(chatId: string, messages: LocalMessage[]): void {
  const message = findLastUserMessage(messages);
  if (!message) return;
  const { id: messageId, createdAt: messageTime } = message;
  const known = pendingReplyStore
    .getReplies(chatId)
    .filter((reply) => reply.messageId === messageId);
  if (known.length > 0) {
    known.forEach(allowReplyRetry);
    return;
  }
  const id = createId();
  getPendingRepliesState().newReplyIds.add(id);
  pendingReplyStore.change(chatId, (replies) =>
    addPendingReply(replies, { id, messageId, messageTime }),
  );
}

const findLastUserMessage = (messages: LocalMessage[]): LocalMessage | undefined =>
  messages.findLast(({ role }) => role === 'user');

/**
 * Adds a pending reply, and removes pending replies to older messages. After an hour offline, the
 * role then replies once, not twenty times.
 *
 * Keeps replies that the server may already be writing. Also keeps replies to newer messages: if
 * moderation approves a newer text first, the reply to that text is recorded first.
 */
function addPendingReply(
  replies: PendingReply[],
  reply: PendingReply & { messageTime: number },
): PendingReply[] {
  if (replies.some(({ messageId }) => messageId === reply.messageId)) return replies;
  // Keep replies that have a job or are being fetched, and replies to newer messages. Remove all
  // others, even if the app has already sent the request (`isOrdered`). If the `jobId` is missing,
  // there was no response, so the server has probably not received the request.
  const isBegun = (known: PendingReply) => known.jobId || getReplyState(known) === 'fetching';
  const isNewer = (known: PendingReply) => (known.messageTime ?? 0) > reply.messageTime;
  return [...replies.filter((known) => isBegun(known) || isNewer(known)), reply];
}

/** Lets the app request a failed reply again. Without an entry in `states`, the reply is "due". */
function allowReplyRetry(reply: PendingReply): void {
  if (getReplyState(reply) === 'failed') getPendingRepliesState().states.delete(reply.id);
}

/**
 * Allows the app to request the chat's failed replies again. Called when the user leaves the chat.
 */
export const allowReplyRetries = (chatId: string): void =>
  pendingReplyStore.getReplies(chatId).forEach(allowReplyRetry);

/**
 * Whether the reply to the user's last message was requested but has not arrived yet. The app must
 * then fetch this reply instead of requesting another one, which would cost money again.
 */
export function isReplyPending(chatId: string, messages: LocalMessage[]): boolean {
  const messageId = findLastUserMessage(messages)?.id;
  return pendingReplyStore
    .getReplies(chatId)
    .some(
      (reply) =>
        reply.messageId === messageId &&
        (isPossiblyPaid(reply) || getReplyState(reply) === 'fetching'),
    );
}

/**
 * Returns the pending replies to `messages`, except replies that are already being fetched or have
 * failed. Marks the returned replies as being fetched. After each attempt to fetch a reply, call
 * `recordWhetherReplyNeedsRetry`.
 *
 * Use this function only for replies that were just recorded. For older replies, use
 * `getDueRepliesAndMarkAsFetching`, which checks whether they have already arrived.
 */
export function getNewRepliesAndMarkAsFetching(
  chatId: string,
  messages: LocalMessage[],
): PendingReply[] {
  const ids = new Set(messages.map(({ id }) => id));
  const due = pendingReplyStore
    .getReplies(chatId)
    .filter((reply) => getReplyState(reply) === 'due' && ids.has(reply.messageId));
  due.forEach(({ id }) => getPendingRepliesState().states.set(id, 'fetching'));
  return due;
}

/**
 * Returns the replies that the app must request now, and marks them as being fetched:
 * - The reply to the newest message, which also covers older messages.
 * - Replies that were requested before but have not arrived.
 *
 * After each attempt to fetch a reply, call `recordWhetherReplyNeedsRetry`.
 */
export async function getDueRepliesAndMarkAsFetching(
  chatId: string,
  messages: LocalMessage[],
): Promise<PendingReply[]> {
  const replies = pendingReplyStore.getReplies(chatId);
  const isReplyBegun = ({ id }: LocalMessage) =>
    replies.some((reply) => reply.messageId === id && reply.jobId);
  const readable = messages.filter(
    (message) => isMessageReadyForAi(message) || isReplyBegun(message),
  );
  const claimed = getNewRepliesAndMarkAsFetching(chatId, readable);
  return removeAlreadyReceivedReplies(
    chatId,
    removeRedundantPendingReplies(chatId, claimed, readable),
  );
}

/**
 * Removes the records of pending replies to earlier messages. The reply to the newest message also
 * covers these messages, so the user pays only once. Keeps replies for which the user may already
 * have paid. Returns the remaining replies.
 */
function removeRedundantPendingReplies(
  chatId: string,
  claimed: PendingReply[],
  messages: LocalMessage[],
): PendingReply[] {
  const unordered = claimed.filter((reply) => !isPossiblyPaid(reply));
  const newestId = messages.findLast(({ id }) =>
    unordered.some(({ messageId }) => messageId === id),
  )?.id;
  // If the app was reloaded twice in a short time, the reply to the newest message may be recorded
  // twice. Keep only the last record.
  const newest = unordered.findLast(({ messageId }) => messageId === newestId);
  const redundant = unordered.filter((reply) => reply !== newest);
  redundant.forEach(({ id }) => removePendingReply(chatId, id));
  return claimed.filter((reply) => !redundant.includes(reply));
}

/**
 * Returns the replies that must still be fetched. Removes the records of all other replies, which
 * arrived just before the app was closed or the user signed out. Never rejects.
 */
async function removeAlreadyReceivedReplies(
  chatId: string,
  claimed: PendingReply[],
): Promise<PendingReply[]> {
  const hasArrived = await Promise.all(
    claimed.map(async ({ id, jobId, messageId }) => {
      const isFromThisSession = getPendingRepliesState().newReplyIds.has(id);
      if (isFromThisSession) return false;
      const isReceived = await hasThisDeviceReceivedReply(jobId ?? messageId);
      if (isReceived) removePendingReply(chatId, id);
      return isReceived;
    }),
  );
  return claimed.filter((_, index) => !hasArrived[index]);
}

/**
 * Records that the app has requested a reply, so that the user does not pay for the same reply
 * twice. Call this before the request, and again when the server has returned the job's id
 * (`jobId`). The first call deletes the id of an earlier job.
 */
export function markReplyAsRequested(
  chatId: string,
  id: string,
  jobId?: string,
  redPacketActivityId?: string,
): void {
  const order = { isOrdered: true, jobId, redPacketActivityId };
  pendingReplyStore.change(chatId, (replies) =>
    replies.map((reply) => (reply.id === id ? { ...reply, ...order } : reply)),
  );
}

/**
 * Stops the app from requesting replies to this message. Call this when the message is recalled or
 * deleted, or has a newer reply.
 */
export const cancelPendingRepliesTo = (chatId: string, messageId: string): void =>
  pendingReplyStore.change(chatId, (replies) =>
    replies.filter((reply) => reply.messageId !== messageId),
  );

/**
 * Cancels all replies that the user is still waiting for in a chat. Call this when the chat is
 * cleared.
 */
export const cancelAllPendingReplies = (chatId: string): void =>
  pendingReplyStore.change(chatId, () => []);

/** Removes a reply from the record, because it is stored or no longer wanted. */
export const removePendingReply = (chatId: string, id: string): void =>
  pendingReplyStore.change(chatId, (replies) => replies.filter((reply) => reply.id !== id));

/**
 * Records the end of an attempt to get a reply. `decision` says whether the user or the app may
 * request the reply again. An attempt of an earlier session must not call this, because the current
 * session may already be fetching the same reply.
 */
export function recordWhetherReplyNeedsRetry(
  chatId: string,
  id: string,
  decision: ReplyRetryDecision,
): void {
  const { states } = getPendingRepliesState();
  switch (decision) {
    case 'settled':
      removePendingReply(chatId, id);
      break;
    case 'retryByUser':
      states.set(id, 'failed');
      break;
    case 'retryByApp':
      // Without an entry, the reply is "due", so the app requests it again.
      states.delete(id);
      break;
  }
}
