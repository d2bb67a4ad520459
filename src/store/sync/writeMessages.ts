import { AbortedError } from '@/core/events';
import { getUserId } from '@/core/profile';
import type { LocalMessage } from '@/model';
import { shouldUseDatabase } from '../db/shouldUseDatabase';
import { applyChange, type MessageChange } from '../messages/messageChange';
import { MessageRepository, type Messages } from '../messages/MessageRepository';
import { noteChanges } from '../messages/recentChanges';
import { withRetries } from '../messages/withRetries';
import { OfflineQueue, type OfflineQueueItem } from './offlineQueue';

/*
 * After a reload the database may be seconds late, and later it may be busy or full. So whatever is
 * written about messages goes into the offline queue first, which has it before the next line runs,
 * and from there into the database. Nobody who writes has to know where a message is by now.
 */

interface Changed {
  messageId: string;
  change: MessageChange;
  /** The message until now. It may have come from the server when there was no database to take it. */
  shown?: LocalMessage;
}

/** What is written together: a crash leaves all of it or nothing. */
interface News {
  added?: readonly LocalMessage[];
  changed?: readonly Changed[];
  /** They do not come back, whoever still has a copy. */
  deletedIds?: readonly string[];
}

/** What waits for the database, and not for the server. */
type Waiting = Exclude<OfflineQueueItem, { type: 'delete' }>;

const isWaiting = (item: OfflineQueueItem): item is Waiting =>
  item.type === 'edit' || item.type === 'remove' || (item.type === 'send' && !!item.isOnlyCopy);

const idOf = ({ payload }: OfflineQueueItem): string => payload.messageId;

/**
 * Adds, changes and deletes messages of a chat, wherever they are. Answers the changed ones as the
 * database has them, or nothing while it is not in service. It rejects when the database fails; what
 * was written is safe then too, and follows with a later pass.
 */
export async function writeMessages(
  chatId: string,
  { added = [], changed = [], deletedIds = [] }: News,
): Promise<LocalMessage[]> {
  const ids = [...deletedIds, ...changed.map(({ messageId }) => messageId)];
  noteChanges(ids);
  // An earlier copy would bring an earlier state back, and nothing is left to do for what is deleted.
  const isOver = (item: OfflineQueueItem) =>
    isWaiting(item) &&
    (deletedIds.includes(idOf(item)) ||
      (item.type === 'send' && added.some(({ id }) => id === idOf(item))));
  OfflineQueue.replace(isOver, [
    ...added.map((message) => ({
      type: 'send' as const,
      chatId,
      payload: { messageId: message.id, message },
      isOnlyCopy: true,
    })),
    ...changed.map(({ messageId, shown, change }) => ({
      type: 'edit' as const,
      chatId,
      payload: { messageId, shown, ...change },
    })),
    ...deletedIds.map((messageId) => ({ type: 'remove' as const, chatId, payload: { messageId } })),
  ]);
  const all = [...ids, ...added.map(({ id }) => id)];
  if (all.length === 0 || !shouldUseDatabase(chatId)) return [];
  return withRetries(
    { subject: `${all.length} messages`, failed: `Failed to write ${all.length} messages` },
    () => storeWaiting(all),
  );
}

/** Gives the database what waits for it of the signed-in user, or only of these messages. */
export async function storeWaiting(messageIds?: readonly string[]): Promise<LocalMessage[]> {
  const userId = getUserId();
  const read = () =>
    OfflineQueue.getOwn(userId)
      .filter(isWaiting)
      .filter((item) => !messageIds || messageIds.includes(idOf(item)));
  if (read().length === 0) return [];
  const { done, changed } = await MessageRepository.inTransaction(async (messages) => {
    if (userId !== getUserId()) throw new AbortedError();
    // As they stand by now: a text may have passed its check, and more may have changed.
    const waiting = read();
    return { done: waiting, changed: await store(messages, waiting) };
  });
  OfflineQueue.remove(done);
  return changed;
}

async function store(messages: Messages, waiting: Waiting[]): Promise<LocalMessage[]> {
  // eslint-disable-next-line no-restricted-syntax -- this is the place that others are led to
  await messages.deleteByIds(waiting.filter(({ type }) => type === 'remove').map(idOf));
  const ids = [...new Set(waiting.map(idOf))];
  const deletedIds = await messages.getDeletedIds(ids);
  const present = waiting.filter((item) => !deletedIds.has(idOf(item)));
  const stored = new Map((await messages.getByIds(ids)).map((message) => [message.id, message]));
  await add(messages, present, stored);

  const changed = new Map<string, LocalMessage>();
  for (const { type, payload } of present) {
    const message = changed.get(payload.messageId) ?? stored.get(payload.messageId);
    if (type === 'edit' && message) changed.set(message.id, applyChange(message, payload));
  }
  for (const message of changed.values()) {
    const { id, content, version, syncStatus } = message;
    if (message === stored.get(id)) continue;
    // eslint-disable-next-line no-restricted-syntax -- this is the place that others are led to
    await messages.update(id, { content, version, syncStatus });
  }
  return [...changed.values()];
}

/** What the database has already may be newer, unless a text has passed its check since. */
async function add(
  messages: Messages,
  waiting: Waiting[],
  stored: Map<string, LocalMessage>,
): Promise<void> {
  const byChat = new Map<string, LocalMessage[]>();
  for (const item of waiting) {
    const copy = getCopy(item);
    const known = copy && stored.get(copy.id);
    const isReleased = known?.syncStatus === 'local' && item.type === 'send';
    if (!copy || (known && (!isReleased || copy.syncStatus === 'local'))) continue;
    byChat.set(item.chatId, [...(byChat.get(item.chatId) ?? []), copy]);
    stored.set(copy.id, copy);
  }
  for (const [chatId, missing] of byChat) {
    // eslint-disable-next-line no-restricted-syntax -- this is the place that others are led to
    await messages.insertBatch(chatId, missing);
  }
}

function getCopy(item: Waiting): LocalMessage | undefined {
  if (item.type === 'edit') return item.payload.shown;
  if (item.type === 'remove') return undefined;
  const { message } = item.payload;
  return message.syncStatus === 'failed' ? { ...message, syncStatus: 'pending' } : message;
}

/** What was read of messages elsewhere, with the changes that wait for the database. */
export function withWaitingChanges(messages: LocalMessage[]): LocalMessage[] {
  const edits = OfflineQueue.getOwn(getUserId()).filter((item) => item.type === 'edit');
  if (edits.length === 0) return messages;
  return messages.map((message) =>
    edits
      .filter((edit) => idOf(edit) === message.id)
      .reduce((current, { payload }) => applyChange(current, payload), message),
  );
}
