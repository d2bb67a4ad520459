import { AbortedError } from '@/core/events';
import { getUserId } from '@/core/profile';
import type { LocalMessage } from '@/model';
import { shouldUseDatabase } from '../db/shouldUseDatabase';
import { applyMessageChange, type MessageChange } from '../messages/messageChange';
import { MessageRepository, type Messages } from '../messages/MessageRepository';
import { recordMessageChanges } from '../messages/recentChanges';
import { writeWithRetries } from '../messages/writeWithRetries';
import { OfflineQueue, type OfflineAction, type OfflineQueueItem } from './offlineQueue';

/*
 * Every write to messages takes two steps: first into the offline queue, which is stored
 * immediately, then into the database. The database may open seconds after a reload, or may be busy
 * or full. Callers need not know whether the database already contains a message.
 */

interface ChangedMessage {
  messageId: string;
  change: MessageChange;
  /**
   * The message before the change. If the database does not have the message, this copy is stored
   * with the change. This happens if the message was fetched from the server before the database
   * was ready.
   */
  shown?: LocalMessage;
}

/** Writes that belong together. After a crash, either all of them are stored or none. */
interface MessageWrites {
  added?: readonly LocalMessage[];
  changed?: readonly ChangedMessage[];
  /** Messages to delete for good. Later writes of the same ids have no effect. */
  deletedIds?: readonly string[];
}

/** A change of a message in the database. */
type DatabaseWrite = { chatId: string; messageId: string } & (
  | { kind: 'insert'; message: LocalMessage; onlyIfMissing: boolean }
  | { kind: 'edit'; change: MessageChange }
  | { kind: 'remove' }
);

/**
 * Returns the database writes for a queue item, in their order. Returns an empty list if the item
 * waits only for the server.
 */
function toDatabaseWrites(item: OfflineQueueItem): DatabaseWrite[] {
  const { chatId } = item;
  const { messageId } = item.payload;
  const toInsert = (message: LocalMessage, onlyIfMissing: boolean): DatabaseWrite => ({
    kind: 'insert',
    chatId,
    messageId,
    message,
    onlyIfMissing,
  });
  switch (item.type) {
    case 'send': {
      const isFailedUpload = !item.isOnlyCopy;
      if (isFailedUpload) return [];
      const { message } = item.payload;
      const isRetry = message.syncStatus === 'failed';
      return [toInsert(isRetry ? { ...message, syncStatus: 'pending' } : message, false)];
    }
    case 'edit': {
      const { shown } = item.payload;
      const edit: DatabaseWrite = { kind: 'edit', chatId, messageId, change: item.payload };
      return shown ? [toInsert(shown, true), edit] : [edit];
    }
    case 'remove':
      return [{ kind: 'remove', chatId, messageId }];
    default:
      return [];
  }
}

const needsDatabase = (item: OfflineQueueItem): boolean => toDatabaseWrites(item).length > 0;

const getMessageId = ({ payload }: OfflineQueueItem): string => payload.messageId;

/**
 * Adds, changes and deletes messages of a chat. Resolves to the changed messages as they are
 * stored, or to an empty list while the database is not ready. Rejects if the database fails, but
 * loses nothing: the writes stay in the offline queue, and the next sync pass repeats them.
 */
export async function writeMessages(
  chatId: string,
  { added = [], changed = [], deletedIds = [] }: MessageWrites,
): Promise<LocalMessage[]> {
  const addedIds = added.map(({ id }) => id);
  const changedIds = [...deletedIds, ...changed.map(({ messageId }) => messageId)];
  recordMessageChanges(changedIds);

  const isOutdated = (item: OfflineQueueItem) => {
    if (!needsDatabase(item)) return false;
    const messageId = getMessageId(item);
    // Remove older copies of the messages from the queue, because they would overwrite the new
    // ones.
    const isReplaced = item.type === 'send' && addedIds.includes(messageId);
    return isReplaced || deletedIds.includes(messageId);
  };
  OfflineQueue.replace(isOutdated, [
    ...added.map((message): OfflineAction => ({
      type: 'send',
      chatId,
      payload: { messageId: message.id, message },
      isOnlyCopy: true,
    })),
    ...changed.map(({ messageId, shown, change }): OfflineAction => ({
      type: 'edit',
      chatId,
      payload: { messageId, shown, ...change },
    })),
    ...deletedIds.map((messageId): OfflineAction => ({
      type: 'remove',
      chatId,
      payload: { messageId },
    })),
  ]);

  const allIds = [...changedIds, ...addedIds];
  if (allIds.length === 0 || !shouldUseDatabase(chatId)) return [];
  return writeWithRetries(`${allIds.length} messages`, () => storeQueuedWrites(allIds));
}

/**
 * Moves the user's queued writes into the database. If `messageIds` is given, moves only the writes
 * about these messages. Resolves to the changed messages.
 */
export async function storeQueuedWrites(messageIds?: readonly string[]): Promise<LocalMessage[]> {
  const userId = getUserId();
  const readItems = () =>
    OfflineQueue.getItemsOf(userId)
      .filter(needsDatabase)
      .filter((item) => !messageIds || messageIds.includes(getMessageId(item)));
  if (readItems().length === 0) return [];

  const { storedItems, changedMessages } = await MessageRepository.inTransaction(
    async (repository) => {
      if (userId !== getUserId()) throw new AbortedError();
      // Read the queue again, because it may have changed while the transaction was waiting.
      const items = readItems();
      const writes = items.flatMap(toDatabaseWrites);
      return { storedItems: items, changedMessages: await storeDatabaseWrites(repository, writes) };
    },
  );
  // Remove the items from the queue only after the transaction, so that a crash loses nothing.
  OfflineQueue.remove(storedItems);
  return changedMessages;
}

/** Deletes, inserts and changes messages, in this order. Returns the changed messages. */
async function storeDatabaseWrites(
  repository: Messages,
  writes: DatabaseWrite[],
): Promise<LocalMessage[]> {
  const removals = writes.filter(({ kind }) => kind === 'remove');
  // eslint-disable-next-line no-restricted-syntax -- the lint rule sends other callers to this file
  await repository.deleteByIds(removals.map(({ messageId }) => messageId));

  const ids = [...new Set(writes.map(({ messageId }) => messageId))];
  const deletedIds = await repository.getDeletedIds(ids);
  const remainingWrites = writes.filter(({ messageId }) => !deletedIds.has(messageId));
  const storedMessages = await repository.getByIds(ids);
  const insertedMessages = await insertMessages(repository, remainingWrites, storedMessages);
  const currentMessages = [...storedMessages, ...insertedMessages];
  return storeEdits(repository, remainingWrites, currentMessages);
}

/**
 * Inserts the queued messages, except those whose stored version is newer. Returns the inserted
 * messages.
 */
async function insertMessages(
  repository: Messages,
  writes: DatabaseWrite[],
  storedMessages: LocalMessage[],
): Promise<LocalMessage[]> {
  const currentById = new Map(storedMessages.map((message) => [message.id, message]));
  const insertedByChat = new Map<string, LocalMessage[]>();
  for (const write of writes) {
    if (write.kind !== 'insert') continue;
    const { chatId, message, onlyIfMissing } = write;
    const current = currentById.get(message.id);
    const canReplace = !onlyIfMissing && isModeratedVersionOf(current, message);
    if (current && !canReplace) continue;
    currentById.set(message.id, message);
    insertedByChat.set(chatId, [...(insertedByChat.get(chatId) ?? []), message]);
  }
  for (const [chatId, messages] of insertedByChat) {
    // eslint-disable-next-line no-restricted-syntax -- the lint rule sends other callers to this file
    await repository.insertBatch(chatId, messages);
  }
  return [...insertedByChat.values()].flat();
}

/**
 * Whether the queued `message` may replace the stored one, because its text was moderated in the
 * meantime. Before the moderation, a message has the status "local". In all other cases, the stored
 * message is newer.
 */
const isModeratedVersionOf = (stored: LocalMessage | undefined, message: LocalMessage): boolean =>
  stored?.syncStatus === 'local' && message.syncStatus !== 'local';

/** Makes the queued edits in the order of the queue. Returns the edited messages. */
async function storeEdits(
  repository: Messages,
  writes: DatabaseWrite[],
  currentMessages: LocalMessage[],
): Promise<LocalMessage[]> {
  const currentById = new Map(currentMessages.map((message) => [message.id, message]));
  const editedById = new Map<string, LocalMessage>();
  for (const write of writes) {
    if (write.kind !== 'edit') continue;
    const { messageId, change } = write;
    const message = editedById.get(messageId) ?? currentById.get(messageId);
    if (message) editedById.set(messageId, applyMessageChange(message, change));
  }
  for (const message of editedById.values()) {
    const { id, content, version, syncStatus } = message;
    // `applyMessageChange` returns the same object if an edit has no effect.
    const isUnchanged = message === currentById.get(id);
    if (isUnchanged) continue;
    // eslint-disable-next-line no-restricted-syntax -- the lint rule sends other callers to this file
    await repository.update(id, { content, version, syncStatus });
  }
  return [...editedById.values()];
}

/**
 * Adds the queued edits to messages from the server. Use this while the database is not ready,
 * because the edits then exist only in the queue.
 */
export function applyQueuedEdits(messages: LocalMessage[]): LocalMessage[] {
  const edits = OfflineQueue.getItemsOf(getUserId()).filter((item) => item.type === 'edit');
  if (edits.length === 0) return messages;
  return messages.map((message) =>
    edits
      .filter((edit) => getMessageId(edit) === message.id)
      .reduce((current, { payload }) => applyMessageChange(current, payload), message),
  );
}
