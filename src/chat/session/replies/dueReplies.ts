import { isReadableByRole, isReplyReceived } from '@/ai';
import { reportError } from '@/core/diagnostics';
import { createPerSessionValue } from '@/core/events';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import { createLatestWriter, durableStore } from '@/platform/durable-storage';
import { createId } from '@/platform/ids';
import type { RetryDecision } from './decideRetry';

/*
 * The replies that roles owe to the user, in 1:1 chats and in groups. A reply is owed from the
 * moment it is requested until it is stored. The record survives restarts, since the app may be
 * closed while a reply is being written. If the record were lost, the reply would never come; if it
 * stayed for too long, the reply would come twice.
 *
 * `src/ai/pipeline/run/replyOrders.ts` describes how this record avoids paying twice.
 */

export interface DueReply {
  /** The idempotency key of the reply's order. */
  id: string;
  /** Id of the user's last message when the reply became due. */
  messageId: string;
  /** Whether the server may have received the order, and charged for it. */
  isOrdered?: boolean;
  /**
   * The server's job that writes the reply. It is paid for, so the app waits for it instead of
   * ordering again.
   */
  jobId?: string;
  /** Id of the campaign whose red packet (a gift of money) comes with the reply. */
  redPacketActivityId?: string;
}

type RepliesByChat = Record<string, DueReply[]>;

const STORAGE_KEY = 'due_replies';
/**
 * Key of a backup copy in synchronous storage. The copy contains changes that are not written to
 * the disk yet, in case the page reloads.
 */
const UNSAVED_STORAGE_KEY = 'due_replies_news';
const unsavedAtStart = readStoredJson<RepliesByChat>(UNSAVED_STORAGE_KEY, {});

/** The owed replies of each chat, oldest first. Like unsent messages, they survive a sign-out. */
let dueReplies: RepliesByChat = {};
let loadingPromise: Promise<void> | undefined;

/**
 * The replies that must not be requested now, by id. Empty after a restart.
 * - "fetching": a caller of `claimDueReplies` is fetching the reply.
 * - "failed": the open chat shows the failure until the user presses "Try again" or leaves.
 */
const states = new Map<string, 'fetching' | 'failed'>();

/**
 * Ids of replies that became due in this session, since the app started. Replies from earlier
 * sessions may have arrived without being settled, if the app closed or the user signed out at that
 * moment.
 */
const getIdsOfSession = createPerSessionValue(() => new Set<string>());

const isFetching = ({ id }: DueReply): boolean => states.get(id) === 'fetching';

/**
 * Loads the owed replies that were stored before the app started. Later calls return the same
 * promise.
 */
export const readDueReplies = (): Promise<void> => (loadingPromise ??= loadFromDisk());

async function loadFromDisk(): Promise<void> {
  try {
    // Fall back to the key-value store, which earlier versions of the app used.
    const text = (await durableStore.get(STORAGE_KEY)) ?? SyncStorage.getItem(STORAGE_KEY);
    const saved = JSON.parse(text || '{}') as RepliesByChat;
    const merged: RepliesByChat = {};
    for (const chatId of Object.keys({ ...saved, ...unsavedAtStart, ...dueReplies })) {
      const known = [...(saved[chatId] ?? []), ...(unsavedAtStart[chatId] ?? [])];
      const earlier = [...new Map(known.map((reply) => [reply.id, reply])).values()];
      // Keep replies that became due while the stored ones were being read.
      merged[chatId] = (dueReplies[chatId] ?? []).reduce(addDueReply, earlier);
    }
    dueReplies = merged;
  } catch (error) {
    reportError(error, { module: 'dueReplies', operation: 'read' });
  }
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

/** Whether the last write to the disk has succeeded. */
let isSaved = true;

const writeLatestToDisk = createLatestWriter(durableStore, STORAGE_KEY, (error) => {
  isSaved = false;
  reportError(error, { module: 'dueReplies', operation: 'write' });
});

async function saveDueReplies(): Promise<void> {
  await readDueReplies();
  isSaved = true;
  await writeLatestToDisk(JSON.stringify(dueReplies));
  // If the disk is full, synchronous storage may still have space.
  if (isSaved) SyncStorage.removeItem(UNSAVED_STORAGE_KEY);
  else SyncStorage.note(UNSAVED_STORAGE_KEY, JSON.stringify(dueReplies));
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
  SyncStorage.note(UNSAVED_STORAGE_KEY, JSON.stringify(dueReplies));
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
 * Returns the owed replies to these messages, except replies that are already being fetched. The
 * caller must fetch each returned reply, and then call `settleReply` or `releaseReply`.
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
  const due = claimDueReplies(chatId, readable);
  const hasArrived = await Promise.all(
    due.map(async ({ id, jobId, messageId }) => {
      if (getIdsOfSession().has(id)) return false;
      const isKnown = await isReplyReceived(jobId ?? messageId);
      if (isKnown) settleReply(chatId, id);
      return isKnown;
    }),
  );
  return due.filter((_, i) => !hasArrived[i]);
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
