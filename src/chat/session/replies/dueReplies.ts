import { isAnswerKnown, isUnderstood, judgeDebt, type Attempt } from '@/ai';
import { reportError } from '@/core/diagnostics';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import { durableStore, latestWriter } from '@/platform/durable-storage';
import { createId } from '@/platform/ids';

/** An answer that a role owes the user. */
export interface DueReply {
  /** The server knows by it that it is asked for the same answer once more. */
  id: string;
  /** The user's last message when the answer became due. */
  messageId: string;
  /** The backend may have the order for it, and be paid. */
  isOrdered?: boolean;
  /** The job on the backend that writes it. It is paid for, so it is waited for and not repeated. */
  jobId?: string;
  /** The campaign from which a red packet comes with it. */
  redPacketActivityId?: string;
}

type ByChat = Record<string, DueReply[]>;

const KEY = 'due_replies';
/** Here they wait until the disk has them, since a page may be reloaded at once. */
const NEWS_KEY = 'due_replies_news';
const newsAtStart = readStoredJson<ByChat>(NEWS_KEY, {});

/**
 * By chat, the oldest first. They outlast a crash, a restart and a sign-out, as the messages do
 * that wait for a network: one that is forgotten is a reply that never comes, and one that is
 * remembered too long comes twice.
 */
let dueReplies: ByChat = {};
let reading: Promise<void> | undefined;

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

/** Resolves when those of earlier starts are known. */
export const readDueReplies = (): Promise<void> => (reading ??= read());

let isOnDisk = true;

const write = latestWriter(durableStore, KEY, (error) => {
  isOnDisk = false;
  reportError(error, { module: 'dueReplies', operation: 'write' });
});

/** Replies that are being fetched right now; none after a restart. */
const idsInHand = new Set<string>();

/** Those that have become due since the app started. Nobody has answered them before. */
const newIds = new Set<string>();

/**
 * Replies whose failure an open chat shows. They are not asked for again until the user presses
 * "Try again" or leaves the chat.
 */
const restingIds = new Set<string>();

const isFree = ({ id }: DueReply): boolean => !idsInHand.has(id);

/**
 * A message is owed one answer at a time, and the newest reply stands for all that no job answers
 * yet: after an hour without a server, one answer comes and not twenty.
 */
function addReply(replies: DueReply[], reply: DueReply): DueReply[] {
  if (replies.some(({ messageId }) => messageId === reply.messageId)) return replies;
  return [...replies.filter((known) => known.jobId || !isFree(known)), reply];
}

function change(chatId: string, update: (replies: DueReply[]) => DueReply[]): void {
  const { [chatId]: replies = [], ...others } = dueReplies;
  const left = update(replies);
  dueReplies = left.length > 0 ? { ...others, [chatId]: left } : others;
  void save();
}

async function save(): Promise<void> {
  await readDueReplies();
  isOnDisk = true;
  await write(JSON.stringify(dueReplies));
  // A full disk takes nothing, and the key-value store has room of its own.
  if (isOnDisk) SyncStorage.removeItem(NEWS_KEY);
  else SyncStorage.note(NEWS_KEY, JSON.stringify(dueReplies));
}

const wake = ({ id }: DueReply): void => void restingIds.delete(id);

/** The chat is left, and with it what it said of failures. */
export const wakeReplies = (chatId: string): void => dueReplies[chatId]?.forEach(wake);

/** The role is to answer these messages, and with them all that it was not asked about yet. */
export function oweReply(chatId: string, messages: LocalMessage[]): void {
  const messageId = messages.findLast(({ role }) => role === 'user')?.id;
  if (!messageId) return;
  dueReplies[chatId]?.filter((reply) => reply.messageId === messageId).forEach(wake);
  const id = createId();
  newIds.add(id);
  change(chatId, (replies) => addReply(replies, { id, messageId }));
  SyncStorage.note(NEWS_KEY, JSON.stringify(dueReplies));
}

/** Whether the answer to the user's last message is being written, or may be paid for already. */
export function isReplyUnderWay(chatId: string, messages: LocalMessage[]): boolean {
  const messageId = messages.findLast(({ role }) => role === 'user')?.id;
  const replies = dueReplies[chatId] ?? [];
  return replies.some(
    (reply) => reply.messageId === messageId && (reply.isOrdered || !isFree(reply)),
  );
}

/** The replies owed to these messages that nobody is fetching yet. Each is handed out once. */
export function takeDueReplies(chatId: string, messages: LocalMessage[]): DueReply[] {
  const ids = new Set(messages.map(({ id }) => id));
  const replies = dueReplies[chatId] ?? [];
  const due = replies.filter(
    (reply) => isFree(reply) && !restingIds.has(reply.id) && ids.has(reply.messageId),
  );
  due.forEach(({ id }) => idsInHand.add(id));
  return due;
}

/**
 * The same after a start of the app, which may have been closed just as an answer came: the device
 * has that already. Closed just as a picture was understood, it does not know what the picture shows,
 * and only a job that has begun does.
 */
export async function takeUnansweredReplies(
  chatId: string,
  messages: LocalMessage[],
): Promise<DueReply[]> {
  const begun = new Set(dueReplies[chatId]?.map(({ jobId, messageId }) => jobId && messageId));
  const readable = messages.filter((message) => isUnderstood(message) || begun.has(message.id));
  const due = takeDueReplies(chatId, readable);
  const isAnswered = await Promise.all(
    due.map(async ({ id, jobId, messageId }) => {
      const isKnown = !newIds.has(id) && (await isAnswerKnown(jobId ?? messageId));
      if (isKnown) settleReply(chatId, id);
      return isKnown;
    }),
  );
  return due.filter((_, i) => !isAnswered[i]);
}

const note = (chatId: string, id: string, news: Partial<DueReply>): void =>
  change(chatId, (replies) =>
    replies.map((reply) => (reply.id === id ? { ...reply, ...news } : reply)),
  );

/** The role is being asked, by a job whose id comes later. */
export const noteReplyJob = (chatId: string, id: string, jobId?: string): void =>
  note(chatId, id, { isOrdered: true, jobId });

export const noteRedPacket = (chatId: string, id: string, redPacketActivityId: string): void =>
  note(chatId, id, { redPacketActivityId });

/** The message is taken back before the role has read it. */
export const forgetRepliesTo = (chatId: string, messageId: string): void =>
  change(chatId, (replies) => replies.filter((reply) => reply.messageId !== messageId));

export function settleReply(chatId: string, id: string): void {
  idsInHand.delete(id);
  change(chatId, (replies) => replies.filter((reply) => reply.id !== id));
}

/** Ends a try to get the answer. */
export function closeAttempt(chatId: string, id: string, attempt: Attempt): void {
  const debt = judgeDebt(attempt);
  if (debt === 'settled') return settleReply(chatId, id);
  if (debt === 'rests') restingIds.add(id);
  idsInHand.delete(id);
}
