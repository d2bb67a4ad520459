import { isReadableByRole, isReplyReceived } from '@/ai';
import { createPerSessionValue } from '@/core/events';
import type { LocalMessage } from '@/model';
import { createId } from '@/platform/ids';
import type { RetryDecision } from './decideRetry';
import {
  readStoredReplies,
  removeBackup,
  writeBackup,
  writeReplies,
  type DueReply,
  type RepliesByChat,
} from './dueReplyStorage';

export type { DueReply };

/*
 * The replies that roles owe to the user, in 1:1 chats and in groups. A reply is owed from the
 * moment it is requested until it is stored. The record survives restarts, since the app may be
 * closed while a reply is being written. If the record were lost, the reply would never come; if it
 * stayed for too long, the reply would come twice.
 *
 * An owed reply has one of three states:
 * - Due: the app may request the reply. Begins with `oweReply`, `releaseReply` or `allowRetries`,
 *   and after a restart.
 * - "fetching": an attempt to get the reply is in progress. Begins with `claimDueReplies` or
 *   `claimUnansweredReplies`.
 * - "failed": the chat shows "Try again". Begins with `releaseReply` and "retryByUser".
 *
 * `settleReply` and `cancelRepliesTo` remove the record, because the reply is stored or not wanted.
 *
 * `src/ai/pipeline/run/replyOrders.ts` describes how this record avoids paying twice.
 */

/** The owed replies of each chat, oldest first. Like unsent messages, they survive a sign-out. */
let dueReplies: RepliesByChat = {};
let loadingPromise: Promise<void> | undefined;

/**
 * The states of owed replies that the app must not request now, by reply id. Empty after a restart.
 */
const states = new Map<string, 'fetching' | 'failed'>();

/**
 * Ids of replies that became due since the app started or the user signed in. An older reply may
 * have arrived although its record still exists, if the app closed or the user signed out at that
 * moment.
 */
const getIdsOfSession = createPerSessionValue(() => new Set<string>());

const isFetching = ({ id }: DueReply): boolean => states.get(id) === 'fetching';

/**
 * Loads the owed replies that were stored before the app started. Later calls return the same
 * promise.
 */
export const readDueReplies = (): Promise<void> => (loadingPromise ??= loadStoredReplies());

async function loadStoredReplies(): Promise<void> {
  const merged = await readStoredReplies();
  // Keep replies that became due while the stored ones were being read.
  for (const [chatId, added] of Object.entries(dueReplies)) {
    merged[chatId] = added.reduce(addDueReply, merged[chatId] ?? []);
  }
  dueReplies = merged;
}

/**
 * Adds a reply, unless a reply to the same message is already owed. The new reply replaces older
 * ones, except replies that are being fetched or that a known job is writing. After an hour without
 * a server, the role therefore replies once, not twenty times. An order whose job is unknown is
 * also dropped, since it has probably not reached the server.
 */
function addDueReply(replies: DueReply[], reply: DueReply): DueReply[] {
  if (replies.some(({ messageId }) => messageId === reply.messageId)) return replies;
  return [...replies.filter((known) => known.jobId || isFetching(known)), reply];
}

function changeReplies(chatId: string, update: (replies: DueReply[]) => DueReply[]): void {
  const { [chatId]: replies = [], ...others } = dueReplies;
  const left = update(replies);
  dueReplies = left.length > 0 ? { ...others, [chatId]: left } : others;
  void saveDueReplies();
}

async function saveDueReplies(): Promise<void> {
  // Load the stored replies first, since this write would delete them.
  await readDueReplies();
  const isOnDisk = await writeReplies(dueReplies);
  // If the disk is full or cannot be read, synchronous storage may still work.
  if (isOnDisk) removeBackup();
  else writeBackup(dueReplies);
}

/**
 * Records that the role owes a reply to the last user message in the list. The reply also covers
 * earlier messages without a reply.
 */
export function oweReply(chatId: string, messages: LocalMessage[]): void {
  const messageId = findQuestionId(messages);
  if (!messageId) return;
  dueReplies[chatId]?.filter((reply) => reply.messageId === messageId).forEach(allowRetry);
  const id = createId();
  getIdsOfSession().add(id);
  changeReplies(chatId, (replies) => addDueReply(replies, { id, messageId }));
  writeBackup(dueReplies);
}

const findQuestionId = (messages: LocalMessage[]): string | undefined =>
  messages.findLast(({ role }) => role === 'user')?.id;

function allowRetry({ id }: DueReply): void {
  if (states.get(id) === 'failed') states.delete(id);
}

/**
 * Allows the app to request the chat's failed replies again. Called when the user leaves the chat.
 */
export const allowRetries = (chatId: string): void => dueReplies[chatId]?.forEach(allowRetry);

/**
 * Whether the reply to the user's last message is being fetched, or has been ordered and may be
 * paid for.
 */
export function isReplyPending(chatId: string, messages: LocalMessage[]): boolean {
  const messageId = findQuestionId(messages);
  const replies = dueReplies[chatId] ?? [];
  return replies.some(
    (reply) => reply.messageId === messageId && (reply.isOrdered || isFetching(reply)),
  );
}

/**
 * Returns the due replies to these messages, and marks them as being fetched. The caller must fetch
 * each returned reply, and then call `settleReply` or `releaseReply`.
 */
export function claimDueReplies(chatId: string, messages: LocalMessage[]): DueReply[] {
  const ids = new Set(messages.map(({ id }) => id));
  const replies = dueReplies[chatId] ?? [];
  const due = replies.filter((reply) => !states.has(reply.id) && ids.has(reply.messageId));
  due.forEach(({ id }) => states.set(id, 'fetching'));
  return due;
}

/**
 * Claims the replies that still have to be fetched, like `claimDueReplies`, with two differences:
 * - Replies that arrived just before the app was closed are settled instead.
 * - Replies to images and recordings that could not be recognised are left out, unless a job is
 *   already writing them.
 */
export async function claimUnansweredReplies(
  chatId: string,
  messages: LocalMessage[],
): Promise<DueReply[]> {
  const isReplyBegun = ({ id }: LocalMessage) =>
    dueReplies[chatId]?.some((reply) => reply.messageId === id && reply.jobId) ?? false;
  const readable = messages.filter((message) => isReadableByRole(message) || isReplyBegun(message));
  return settleArrivedReplies(chatId, claimDueReplies(chatId, readable));
}

/**
 * Removes the records of claimed replies that have already arrived in an earlier session, and
 * returns all others. Never rejects, so that no claimed reply gets lost.
 */
async function settleArrivedReplies(chatId: string, claimed: DueReply[]): Promise<DueReply[]> {
  const hasArrived = await Promise.all(
    claimed.map(async ({ id, jobId, messageId }) => {
      const isFromThisSession = getIdsOfSession().has(id);
      if (isFromThisSession) return false;
      const isReceived = await isReplyReceived(jobId ?? messageId);
      if (isReceived) settleReply(chatId, id);
      return isReceived;
    }),
  );
  return claimed.filter((_, index) => !hasArrived[index]);
}

const changeReply = (chatId: string, id: string, changes: Partial<DueReply>): void =>
  changeReplies(chatId, (replies) =>
    replies.map((reply) => (reply.id === id ? { ...reply, ...changes } : reply)),
  );

/** Records that a reply was ordered. Called a second time when the job's id is known. */
export const recordReplyJob = (chatId: string, id: string, jobId?: string): void =>
  changeReply(chatId, id, { isOrdered: true, jobId });

export const recordRedPacket = (chatId: string, id: string, redPacketActivityId: string): void =>
  changeReply(chatId, id, { redPacketActivityId });

/**
 * Drops the owed replies to a message, because that message was recalled or deleted, or got a newer
 * reply.
 */
export const cancelRepliesTo = (chatId: string, messageId: string): void =>
  changeReplies(chatId, (replies) => replies.filter((reply) => reply.messageId !== messageId));

/** Removes a reply from the record, because it is stored or no longer wanted. */
export function settleReply(chatId: string, id: string): void {
  states.delete(id);
  changeReplies(chatId, (replies) => replies.filter((reply) => reply.id !== id));
}

/** Ends an attempt to get a reply. `decision` says who may request the reply again. */
export function releaseReply(chatId: string, id: string, decision: RetryDecision): void {
  if (decision === 'settled') settleReply(chatId, id);
  else if (decision === 'retryByUser') states.set(id, 'failed');
  else states.delete(id);
}
