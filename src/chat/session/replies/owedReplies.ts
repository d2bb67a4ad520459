import { isReadableByRole, isReplyReceived } from '@/ai';
import { createPerSessionValue } from '@/core/events';
import type { LocalMessage } from '@/model';
import { createId } from '@/platform/ids';
import type { RetryDecision } from './decideRetry';
import {
  readStoredReplies,
  removeReplyBackup,
  writeReplies,
  writeReplyBackup,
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
 * An owed reply has one of three states:
 * - "due": the app may request the reply. Begins with `recordOwedReply`, `endReplyAttempt` or
 *   `allowReplyRetries`, and after a restart.
 * - "fetching": an attempt to get the reply is in progress. Begins with `claimOwedReplies` or
 *   `claimMissingReplies`.
 * - "failed": the chat shows "Try again". Begins with `endReplyAttempt` and "retryByUser".
 *
 * `settleOwedReply` and `cancelOwedRepliesTo` remove the record, because the reply is stored or not
 * wanted.
 *
 * `src/ai/pipeline/run/replyOrders.ts` describes how this record avoids paying twice.
 */

/** The owed replies of each chat, oldest first. Like unsent messages, they survive a sign-out. */
let owedReplies: OwedRepliesByChat = {};
let loadingPromise: Promise<void> | undefined;

type ReplyState = 'due' | 'fetching' | 'failed';

/**
 * The states of owed replies, by reply id. A reply without an entry is due, so all owed replies are
 * due after a restart.
 */
const states = new Map<string, Exclude<ReplyState, 'due'>>();

const getReplyState = ({ id }: OwedReply): ReplyState => states.get(id) ?? 'due';

/**
 * Ids of replies that became due since the app started or the user signed in. Older replies may
 * have arrived already: the app may have been closed before their records were removed.
 */
const getReplyIdsOfSession = createPerSessionValue(() => new Set<string>());

/**
 * Loads the owed replies that were stored before the app started. Later calls return the same
 * promise.
 */
export const loadOwedReplies = (): Promise<void> => (loadingPromise ??= loadStoredReplies());

async function loadStoredReplies(): Promise<void> {
  const merged = await readStoredReplies();
  // Keep replies that became due while the stored ones were being read.
  for (const [chatId, added] of Object.entries(owedReplies)) {
    merged[chatId] = added.reduce(addOwedReply, merged[chatId] ?? []);
  }
  owedReplies = merged;
}

/**
 * Adds a reply, unless a reply to the same message is already owed. Drops older owed replies, so
 * that after an hour offline, the role replies once, not twenty times.
 *
 * Keeps older replies that are being fetched or have a `jobId`. An order without a `jobId` has
 * probably not reached the server.
 */
function addOwedReply(replies: OwedReply[], reply: OwedReply): OwedReply[] {
  if (replies.some(({ messageId }) => messageId === reply.messageId)) return replies;
  return [...replies.filter((known) => known.jobId || getReplyState(known) === 'fetching'), reply];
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
  const isOnDisk = await writeReplies(owedReplies);
  // If the disk is full or cannot be read, write a backup to the synchronous storage, which may
  // still work.
  if (isOnDisk) removeReplyBackup();
  else writeReplyBackup(owedReplies);
}

/**
 * Records that the role owes a reply to the last user message in the list. The reply also covers
 * earlier messages without a reply.
 */
export function recordOwedReply(chatId: string, messages: LocalMessage[]): void {
  const messageId = findLastUserMessageId(messages);
  if (!messageId) return;
  owedReplies[chatId]?.filter((reply) => reply.messageId === messageId).forEach(allowReplyRetry);
  const id = createId();
  getReplyIdsOfSession().add(id);
  updateOwedReplies(chatId, (replies) => addOwedReply(replies, { id, messageId }));
  writeReplyBackup(owedReplies);
}

const findLastUserMessageId = (messages: LocalMessage[]): string | undefined =>
  messages.findLast(({ role }) => role === 'user')?.id;

/** Makes a failed reply due again. */
function allowReplyRetry(reply: OwedReply): void {
  if (getReplyState(reply) === 'failed') states.delete(reply.id);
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
  const messageId = findLastUserMessageId(messages);
  const replies = owedReplies[chatId] ?? [];
  return replies.some(
    (reply) =>
      reply.messageId === messageId && (reply.isOrdered || getReplyState(reply) === 'fetching'),
  );
}

/**
 * Returns the due replies to these messages, and marks them as being fetched. The caller must fetch
 * each returned reply, and then call `settleOwedReply` or `endReplyAttempt`.
 */
export function claimOwedReplies(chatId: string, messages: LocalMessage[]): OwedReply[] {
  const ids = new Set(messages.map(({ id }) => id));
  const replies = owedReplies[chatId] ?? [];
  const due = replies.filter((reply) => getReplyState(reply) === 'due' && ids.has(reply.messageId));
  due.forEach(({ id }) => states.set(id, 'fetching'));
  return due;
}

/**
 * Returns the due replies to these messages, and marks them as being fetched. Unlike
 * `claimOwedReplies`, leaves out these replies:
 * - Replies that arrived just before the app was closed. Their records are removed.
 * - Replies to images and recordings that could not be converted to text, unless a job is already
 *   writing the reply.
 */
export async function claimMissingReplies(
  chatId: string,
  messages: LocalMessage[],
): Promise<OwedReply[]> {
  const isReplyBegun = ({ id }: LocalMessage) =>
    owedReplies[chatId]?.some((reply) => reply.messageId === id && reply.jobId) ?? false;
  const readable = messages.filter((message) => isReadableByRole(message) || isReplyBegun(message));
  return removeArrivedReplies(chatId, claimOwedReplies(chatId, readable));
}

/**
 * Removes the records of replies that arrived just before the app was closed or the user signed
 * out. Returns the other replies, which must still be fetched. Never rejects, since the caller
 * would then fetch none of them.
 */
async function removeArrivedReplies(chatId: string, claimed: OwedReply[]): Promise<OwedReply[]> {
  const hasArrived = await Promise.all(
    claimed.map(async ({ id, jobId, messageId }) => {
      const isFromThisSession = getReplyIdsOfSession().has(id);
      if (isFromThisSession) return false;
      const isReceived = await isReplyReceived(jobId ?? messageId);
      if (isReceived) settleOwedReply(chatId, id);
      return isReceived;
    }),
  );
  return claimed.filter((_, index) => !hasArrived[index]);
}

const updateOwedReply = (chatId: string, id: string, changes: Partial<OwedReply>): void =>
  updateOwedReplies(chatId, (replies) =>
    replies.map((reply) => (reply.id === id ? { ...reply, ...changes } : reply)),
  );

/** Records that a reply was ordered. Called a second time when the job's id is known. */
export const recordReplyJob = (chatId: string, id: string, jobId?: string): void =>
  updateOwedReply(chatId, id, { isOrdered: true, jobId });

export const recordRedPacket = (chatId: string, id: string, redPacketActivityId: string): void =>
  updateOwedReply(chatId, id, { redPacketActivityId });

/**
 * Drops the owed replies to a message, because that message was recalled or deleted, or got a newer
 * reply.
 */
export const cancelOwedRepliesTo = (chatId: string, messageId: string): void =>
  updateOwedReplies(chatId, (replies) => replies.filter((reply) => reply.messageId !== messageId));

/** Removes a reply from the record, because it is stored or no longer wanted. */
export function settleOwedReply(chatId: string, id: string): void {
  states.delete(id);
  updateOwedReplies(chatId, (replies) => replies.filter((reply) => reply.id !== id));
}

/** Ends an attempt to get a reply. `decision` says who may request the reply again. */
export function endReplyAttempt(chatId: string, id: string, decision: RetryDecision): void {
  switch (decision) {
    case 'settled':
      settleOwedReply(chatId, id);
      break;
    case 'retryByUser':
      states.set(id, 'failed');
      break;
    case 'retryByApp':
      // A reply without an entry in `states` is due.
      states.delete(id);
      break;
  }
}
