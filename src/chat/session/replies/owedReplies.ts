import { isReadableByRole, isReplyReceived } from '@/ai';
import { createPerSessionGetter } from '@/core/events';
import type { LocalMessage } from '@/model';
import { createId } from '@/platform/ids';
import type { ReplyRetryDecision } from './decideReplyRetry';
import {
  readOwedReplies,
  removeOwedRepliesBackup,
  writeOwedReplies,
  writeOwedRepliesBackup,
  type OwedRepliesByChat,
  type OwedReply,
} from './owedReplyStorage';

export type { OwedReply };

/*
 * The replies that roles owe to the user, in 1:1 chats and in groups. A reply is owed from the
 * moment it is requested until it is stored. The record survives restarts, since the app may be
 * closed while a reply is being written. If the record were lost, the reply would never come; if it
 * stayed for too long, the reply would come twice.
 *
 * 1. `recordOwedReply` adds the record.
 * 2. `claimRepliesToFetch` or `claimOwedReplies` begins an attempt to get the reply.
 * 3. `markReplyAsOrdered` and `recordRedPacket` store what was ordered, so that later attempts do not
 *    order it again.
 * 4. `removeOwedReply` removes the record as soon as the reply is stored.
 * 5. `endReplyAttempt` ends the attempt in any case.
 *
 * `fetchOwedReply` does steps 3 to 5 in 1:1 chats, and `OwedGroupReply` in groups.
 * `src/ai/pipeline/run/replyOrders.ts` describes how this record avoids paying twice.
 */

/** The owed replies of each chat, oldest first. Like unsent messages, they survive a sign-out. */
let owedReplies: OwedRepliesByChat = {};
let loadingPromise: Promise<void> | undefined;

/**
 * - "due": the app may request the reply.
 * - "fetching": an attempt to get the reply is in progress.
 * - "failed": the chat shows "Try again". The reply is due again when the user presses that button,
 *   or leaves the chat.
 */
type ReplyState = 'due' | 'fetching' | 'failed';

/**
 * The state of the owed replies that is not stored. It ends with the session, so all owed replies
 * are due after a restart or another sign-in. Otherwise, an attempt from before a sign-out, which
 * may still wait for the server, would keep the next session from requesting the reply.
 */
const getSessionRecord = createPerSessionGetter(() => ({
  /**
   * The states of replies, by reply id. A reply without an entry is due. The entries of removed
   * replies may stay, since nothing reads them.
   */
  states: new Map<string, Exclude<ReplyState, 'due'>>(),
  /**
   * Ids of replies that were recorded in this session. Older replies may have arrived already: the
   * app may have been closed before their records were removed.
   */
  newReplyIds: new Set<string>(),
}));

const getReplyState = ({ id }: OwedReply): ReplyState => getSessionRecord().states.get(id) ?? 'due';

/**
 * Loads the owed replies that were stored before the app started. Later calls return the same
 * promise.
 */
export const loadOwedReplies = (): Promise<void> => (loadingPromise ??= loadStoredReplies());

async function loadStoredReplies(): Promise<void> {
  const merged = await readOwedReplies();
  // Keep replies that became due while the stored ones were being read.
  for (const [chatId, added] of Object.entries(owedReplies)) {
    merged[chatId] = added.reduce(addOwedReply, merged[chatId] ?? []);
  }
  owedReplies = merged;
}

/**
 * Adds a reply, unless a reply to the same message is already owed. Drops the replies to older
 * messages, so that after an hour offline, the role replies once, not twenty times. Keeps replies to
 * newer messages, since moderation can approve an older text after a newer one.
 *
 * Also keeps older replies that are being fetched or have a `jobId`. An order without a `jobId` has
 * probably not reached the server.
 */
function addOwedReply(replies: OwedReply[], reply: OwedReply): OwedReply[] {
  if (replies.some(({ messageId }) => messageId === reply.messageId)) return replies;
  const { messageTime = 0 } = reply;
  const isBegun = (known: OwedReply) => known.jobId || getReplyState(known) === 'fetching';
  const isNewer = (known: OwedReply) => (known.messageTime ?? 0) > messageTime;
  return [...replies.filter((known) => isBegun(known) || isNewer(known)), reply];
}

function updateOwedReplies(chatId: string, update: (replies: OwedReply[]) => OwedReply[]): void {
  const { [chatId]: replies = [], ...others } = owedReplies;
  const left = update(replies);
  owedReplies = left.length > 0 ? { ...others, [chatId]: left } : others;
  void saveOwedReplies();
}

async function saveOwedReplies(): Promise<void> {
  // Load the stored replies first, since this write would delete them.
  await loadOwedReplies();
  const saved = owedReplies;
  const isOnDisk = await writeOwedReplies(saved);
  // If the disk is full or cannot be read, write a backup to the synchronous storage, which may
  // still work.
  if (!isOnDisk) writeOwedRepliesBackup(owedReplies);
  // After another change, keep the backup until that change is on the disk, too.
  else if (saved === owedReplies) removeOwedRepliesBackup();
}

/**
 * Records that the role owes a reply to the last user message in the list. The reply also covers
 * earlier messages without a reply.
 */
export function recordOwedReply(chatId: string, messages: LocalMessage[]): void {
  const message = findLastUserMessage(messages);
  if (!message) return;
  const { id: messageId, createdAt: messageTime } = message;
  const known = owedReplies[chatId]?.filter((reply) => reply.messageId === messageId) ?? [];
  if (known.length > 0) {
    known.forEach(allowReplyRetry);
    return;
  }
  const id = createId();
  getSessionRecord().newReplyIds.add(id);
  updateOwedReplies(chatId, (replies) => addOwedReply(replies, { id, messageId, messageTime }));
  writeOwedRepliesBackup(owedReplies);
}

const findLastUserMessage = (messages: LocalMessage[]): LocalMessage | undefined =>
  messages.findLast(({ role }) => role === 'user');

/** Makes a failed reply due again. */
function allowReplyRetry(reply: OwedReply): void {
  if (getReplyState(reply) === 'failed') getSessionRecord().states.delete(reply.id);
}

/**
 * Allows the app to request the chat's failed replies again. Called when the user leaves the chat.
 */
export const allowReplyRetries = (chatId: string): void =>
  owedReplies[chatId]?.forEach(allowReplyRetry);

/**
 * Whether the reply to the user's last message is being fetched, or has been ordered and may be
 * paid for.
 */
export function isReplyPending(chatId: string, messages: LocalMessage[]): boolean {
  const messageId = findLastUserMessage(messages)?.id;
  const replies = owedReplies[chatId] ?? [];
  return replies.some(
    (reply) =>
      reply.messageId === messageId && (reply.isOrdered || getReplyState(reply) === 'fetching'),
  );
}

/**
 * Returns the due replies to these messages, and marks them as being fetched. The caller must fetch
 * each returned reply, and then call `endReplyAttempt`.
 *
 * Use this function only for a reply that was just recorded. An older reply may have arrived already,
 * which `claimRepliesToFetch` checks.
 */
export function claimOwedReplies(chatId: string, messages: LocalMessage[]): OwedReply[] {
  const ids = new Set(messages.map(({ id }) => id));
  const replies = owedReplies[chatId] ?? [];
  const due = replies.filter((reply) => getReplyState(reply) === 'due' && ids.has(reply.messageId));
  due.forEach(({ id }) => getSessionRecord().states.set(id, 'fetching'));
  return due;
}

/**
 * Does the same as `claimOwedReplies`, but leaves out replies that need not be fetched:
 * - Replies that a reply to a newer message covers. Their records are removed.
 * - Replies that arrived just before the app was closed. Their records are removed.
 * - Replies to images and recordings that could not be converted to text, unless a job is already
 *   writing the reply.
 */
export async function claimRepliesToFetch(
  chatId: string,
  messages: LocalMessage[],
): Promise<OwedReply[]> {
  const isReplyBegun = ({ id }: LocalMessage) =>
    owedReplies[chatId]?.some((reply) => reply.messageId === id && reply.jobId) ?? false;
  const readable = messages.filter((message) => isReadableByRole(message) || isReplyBegun(message));
  const claimed = claimOwedReplies(chatId, readable);
  return removeArrivedReplies(chatId, removeRedundantReplies(chatId, claimed, readable));
}

/**
 * Removes the records of replies that were not ordered yet, except the reply to the newest message.
 * That reply also covers the earlier messages, so the user pays only once. Returns the other replies.
 */
function removeRedundantReplies(
  chatId: string,
  claimed: OwedReply[],
  messages: LocalMessage[],
): OwedReply[] {
  const unordered = claimed.filter(({ isOrdered, jobId }) => !isOrdered && !jobId);
  const newestId = messages.findLast(({ id }) =>
    unordered.some(({ messageId }) => messageId === id),
  )?.id;
  // After two reloads in quick succession, the newest message can have two records.
  const newest = unordered.findLast(({ messageId }) => messageId === newestId);
  const redundant = unordered.filter((reply) => reply !== newest);
  redundant.forEach(({ id }) => removeOwedReply(chatId, id));
  return claimed.filter((reply) => !redundant.includes(reply));
}

/**
 * Removes the records of replies that arrived just before the app was closed or the user signed
 * out. Returns the other replies, which must still be fetched. Never rejects, since the caller
 * would then fetch none of them.
 */
async function removeArrivedReplies(chatId: string, claimed: OwedReply[]): Promise<OwedReply[]> {
  const hasArrived = await Promise.all(
    claimed.map(async ({ id, jobId, messageId }) => {
      const isFromThisSession = getSessionRecord().newReplyIds.has(id);
      if (isFromThisSession) return false;
      const isReceived = await isReplyReceived(jobId ?? messageId);
      if (isReceived) removeOwedReply(chatId, id);
      return isReceived;
    }),
  );
  return claimed.filter((_, index) => !hasArrived[index]);
}

const updateOwedReply = (chatId: string, id: string, changes: Partial<OwedReply>): void =>
  updateOwedReplies(chatId, (replies) =>
    replies.map((reply) => (reply.id === id ? { ...reply, ...changes } : reply)),
  );

/**
 * Records that the request for a reply was sent, which may cost money. Called a second time when
 * the server has returned the id of its job.
 */
export function markReplyAsOrdered(chatId: string, id: string, jobId?: string): void {
  updateOwedReply(chatId, id, { isOrdered: true, jobId });
  // If the page reloads before the disk has the job, `addOwedReply` would drop this paid reply.
  writeOwedRepliesBackup(owedReplies);
}

export const recordRedPacket = (chatId: string, id: string, redPacketActivityId: string): void =>
  updateOwedReply(chatId, id, { redPacketActivityId });

/**
 * Drops the owed replies to a message, because that message was recalled or deleted, or got a newer
 * reply.
 */
export const cancelOwedRepliesTo = (chatId: string, messageId: string): void =>
  updateOwedReplies(chatId, (replies) => replies.filter((reply) => reply.messageId !== messageId));

/** Drops all owed replies of a chat, because the chat was cleared. */
export const cancelAllOwedReplies = (chatId: string): void => updateOwedReplies(chatId, () => []);

/** Removes a reply from the record, because it is stored or no longer wanted. */
export const removeOwedReply = (chatId: string, id: string): void =>
  updateOwedReplies(chatId, (replies) => replies.filter((reply) => reply.id !== id));

/**
 * Ends an attempt to get a reply. `decision` says who may request the reply again. Do not call this
 * after the attempt's session has ended, since the next session may already have begun another
 * attempt.
 */
export function endReplyAttempt(chatId: string, id: string, decision: ReplyRetryDecision): void {
  const { states } = getSessionRecord();
  switch (decision) {
    case 'settled':
      removeOwedReply(chatId, id);
      break;
    case 'retryByUser':
      states.set(id, 'failed');
      break;
    case 'retryByApp':
      // A reply without a state is due.
      states.delete(id);
      break;
  }
}
