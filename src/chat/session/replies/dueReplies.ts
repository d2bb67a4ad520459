import { isAnswerKnown, isUnderstood } from '@/ai';
import { reportError } from '@/core/diagnostics';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import { durableStore, latestWriter } from '@/platform/durable-storage';
import { createId } from '@/platform/ids';
import type { RetryDecision } from './decideRetry';

/*
 * The replies that roles owe the user. They are stored, since the app may be closed while a reply is
 * being written: a forgotten one would never come, and one remembered too long would come twice.
 */

export interface DueReply {
  /** The idempotency key of the reply's order: the server charges for it only once. */
  id: string;
  /** The user's last message when the reply became due. */
  messageId: string;
  /** Whether the backend may have received the order, and charged for it. */
  isOrdered?: boolean;
  /** The job on the backend that writes the reply. It is paid for, so it is waited for, not repeated. */
  jobId?: string;
  /** The campaign from which a red packet comes with the reply. */
  redPacketActivityId?: string;
}

type ByChat = Record<string, DueReply[]>;

const KEY = 'due_replies';
/** A synchronous copy for the time until the disk has the changes, since a page may reload at once. */
const NEWS_KEY = 'due_replies_news';
const newsAtStart = readStoredJson<ByChat>(NEWS_KEY, {});

/** By chat, the oldest first. They outlast a sign-out, as unsent messages do. */
let dueReplies: ByChat = {};
let reading: Promise<void> | undefined;

/**
 * The replies that must not be asked for now, by id: somebody is fetching them, or the open chat
 * shows their failure until the user presses "Try again" or leaves. Empty after a restart.
 */
const states = new Map<string, 'fetching' | 'failed'>();

/** Ids of replies that became due during this run of the app, so none of them can have arrived before. */
const newIds = new Set<string>();

const isFetching = ({ id }: DueReply): boolean => states.get(id) === 'fetching';

/** Resolves when the replies that were owed before this start of the app are known. */
export const readDueReplies = (): Promise<void> => (reading ??= read());

async function read(): Promise<void> {
  try {
    // Earlier versions kept them in the key-value store.
    const text = (await durableStore.get(KEY)) ?? SyncStorage.getItem(KEY);
    const earlier = JSON.parse(text || '{}') as ByChat;
    const chatIds = Object.keys({ ...earlier, ...newsAtStart, ...dueReplies });
    const find = (chatId: string) => {
      const known = [earlier, newsAtStart].flatMap((replies) => replies[chatId] ?? []);
      const stored = [...new Map(known.map((reply) => [reply.id, reply])).values()];
      return (dueReplies[chatId] ?? []).reduce(addReply, stored);
    };
    dueReplies = Object.fromEntries(chatIds.map((chatId) => [chatId, find(chatId)]));
  } catch (error) {
    reportError(error, { module: 'dueReplies', operation: 'read' });
  }
}

/**
 * Adds a reply. Each message is owed one reply at a time, and the newest reply replaces all that
 * nobody has begun: after an hour without a server the role replies once, not twenty times.
 */
function addReply(replies: DueReply[], reply: DueReply): DueReply[] {
  if (replies.some(({ messageId }) => messageId === reply.messageId)) return replies;
  return [...replies.filter((known) => known.jobId || isFetching(known)), reply];
}

function change(chatId: string, update: (replies: DueReply[]) => DueReply[]): void {
  const { [chatId]: replies = [], ...others } = dueReplies;
  const left = update(replies);
  dueReplies = left.length > 0 ? { ...others, [chatId]: left } : others;
  void save();
}

let isOnDisk = true;

const write = latestWriter(durableStore, KEY, (error) => {
  isOnDisk = false;
  reportError(error, { module: 'dueReplies', operation: 'write' });
});

async function save(): Promise<void> {
  await readDueReplies();
  isOnDisk = true;
  await write(JSON.stringify(dueReplies));
  // When the disk is full, the key-value store still has room of its own.
  if (isOnDisk) SyncStorage.removeItem(NEWS_KEY);
  else SyncStorage.note(NEWS_KEY, JSON.stringify(dueReplies));
}

/** Records that the role has to reply to these messages, including all it was not asked about yet. */
export function oweReply(chatId: string, messages: LocalMessage[]): void {
  const messageId = findQuestionId(messages);
  if (!messageId) return;
  dueReplies[chatId]?.filter((reply) => reply.messageId === messageId).forEach(clearFailure);
  const id = createId();
  newIds.add(id);
  change(chatId, (replies) => addReply(replies, { id, messageId }));
  SyncStorage.note(NEWS_KEY, JSON.stringify(dueReplies));
}

const findQuestionId = (messages: LocalMessage[]): string | undefined =>
  messages.findLast(({ role }) => role === 'user')?.id;

function clearFailure({ id }: DueReply): void {
  if (states.get(id) === 'failed') states.delete(id);
}

/** Makes the replies whose failure the chat has shown free to be asked for again. */
export const clearFailures = (chatId: string): void => dueReplies[chatId]?.forEach(clearFailure);

/** Whether the reply to the user's last message is being fetched, or may be paid for already. */
export function isReplyPending(chatId: string, messages: LocalMessage[]): boolean {
  const messageId = findQuestionId(messages);
  const replies = dueReplies[chatId] ?? [];
  return replies.some(
    (reply) => reply.messageId === messageId && (reply.isOrdered || isFetching(reply)),
  );
}

/**
 * Returns the replies owed to these messages that are free to be asked for. From then on the caller
 * fetches them, until it calls `settleReply` or `releaseReply`.
 */
export function claimDueReplies(chatId: string, messages: LocalMessage[]): DueReply[] {
  const ids = new Set(messages.map(({ id }) => id));
  const replies = dueReplies[chatId] ?? [];
  const due = replies.filter((reply) => !states.has(reply.id) && ids.has(reply.messageId));
  due.forEach(({ id }) => states.set(id, 'fetching'));
  return due;
}

/**
 * Does the same as `claimDueReplies`, but settles replies that had arrived just before the app was
 * closed. Messages that no role can understand, such as an image whose recognition was cut off, are
 * left out, unless a job is already writing their reply.
 */
export async function claimUnansweredReplies(
  chatId: string,
  messages: LocalMessage[],
): Promise<DueReply[]> {
  const begun = new Set(dueReplies[chatId]?.map(({ jobId, messageId }) => jobId && messageId));
  const readable = messages.filter((message) => isUnderstood(message) || begun.has(message.id));
  const due = claimDueReplies(chatId, readable);
  const isAnswered = await Promise.all(
    due.map(async ({ id, jobId, messageId }) => {
      if (newIds.has(id)) return false;
      const isKnown = await isAnswerKnown(jobId ?? messageId);
      if (isKnown) settleReply(chatId, id);
      return isKnown;
    }),
  );
  return due.filter((_, i) => !isAnswered[i]);
}

const changeReply = (chatId: string, id: string, changes: Partial<DueReply>): void =>
  change(chatId, (replies) =>
    replies.map((reply) => (reply.id === id ? { ...reply, ...changes } : reply)),
  );

/** Records that the reply is being ordered, and the order's job as soon as its id is known. */
export const recordReplyJob = (chatId: string, id: string, jobId?: string): void =>
  changeReply(chatId, id, { isOrdered: true, jobId });

export const recordRedPacket = (chatId: string, id: string, redPacketActivityId: string): void =>
  changeReply(chatId, id, { redPacketActivityId });

/** Cancels the replies to a message that was recalled, deleted, or got a newer reply. */
export const forgetRepliesTo = (chatId: string, messageId: string): void =>
  change(chatId, (replies) => replies.filter((reply) => reply.messageId !== messageId));

/** Records that a reply is no longer owed. */
export function settleReply(chatId: string, id: string): void {
  states.delete(id);
  change(chatId, (replies) => replies.filter((reply) => reply.id !== id));
}

/** Ends an attempt to get a reply. */
export function releaseReply(chatId: string, id: string, decision: RetryDecision): void {
  if (decision === 'settled') settleReply(chatId, id);
  else if (decision === 'retryByUser') states.set(id, 'failed');
  else states.delete(id);
}
