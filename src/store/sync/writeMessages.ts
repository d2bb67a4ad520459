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

/** A queue item with work for the database. Items of the type "delete" only need the server. */
type DatabaseItem = Exclude<OfflineQueueItem, { type: 'delete' }>;

const isDatabaseItem = (item: OfflineQueueItem): item is DatabaseItem =>
  item.type === 'edit' || item.type === 'remove' || (item.type === 'send' && !!item.isOnlyCopy);

const getMessageId = ({ payload }: OfflineQueueItem): string => payload.messageId;

/**
 * Adds, changes and deletes messages of a chat. Resolves to the changed messages as they are stored,
 * or to an empty list while the database is not ready. Rejects if the database fails. The writes are
 * safe in the offline queue even then, and the next sync pass repeats them.
 */
export async function writeMessages(
  chatId: string,
  { added = [], changed = [], deletedIds = [] }: MessageWrites,
): Promise<LocalMessage[]> {
  const addedIds = added.map(({ id }) => id);
  const changedIds = [...deletedIds, ...changed.map(({ messageId }) => messageId)];
  recordMessageChanges(changedIds);

  const isOutdated = (item: OfflineQueueItem) => {
    if (!isDatabaseItem(item)) return false;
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
      .filter(isDatabaseItem)
      .filter((item) => !messageIds || messageIds.includes(getMessageId(item)));
  if (readItems().length === 0) return [];

  const { storedItems, changedMessages } = await MessageRepository.inTransaction(
    async (messages) => {
      if (userId !== getUserId()) throw new AbortedError();
      // Read the queue again, because it may have changed while the transaction was waiting.
      const items = readItems();
      return { storedItems: items, changedMessages: await storeItems(messages, items) };
    },
  );
  // Remove the items only now. A crash during the transaction then loses nothing.
  OfflineQueue.remove(storedItems);
  return changedMessages;
}

async function storeItems(messages: Messages, items: DatabaseItem[]): Promise<LocalMessage[]> {
  const removedIds = items.filter(({ type }) => type === 'remove').map(getMessageId);
  // eslint-disable-next-line no-restricted-syntax -- the lint rule sends other callers to this file
  await messages.deleteByIds(removedIds);

  const ids = [...new Set(items.map(getMessageId))];
  const deletedIds = await messages.getDeletedIds(ids);
  const remainingItems = items.filter((item) => !deletedIds.has(getMessageId(item)));
  const storedMessages = await messages.getByIds(ids);
  const storedById = new Map(storedMessages.map((message) => [message.id, message]));
  await insertMissingMessages(messages, remainingItems, storedById);
  return applyEdits(messages, remainingItems, storedById);
}

/** Inserts the queued messages that the database does not have, and adds them to `storedById`. */
async function insertMissingMessages(
  messages: Messages,
  items: DatabaseItem[],
  storedById: Map<string, LocalMessage>,
): Promise<void> {
  const missingByChat = new Map<string, LocalMessage[]>();
  for (const item of items) {
    const message = getQueuedMessage(item);
    if (!message || !isNewerThanStored(item, message, storedById.get(message.id))) continue;
    missingByChat.set(item.chatId, [...(missingByChat.get(item.chatId) ?? []), message]);
    storedById.set(message.id, message);
  }
  for (const [chatId, missing] of missingByChat) {
    // eslint-disable-next-line no-restricted-syntax -- the lint rule sends other callers to this file
    await messages.insertBatch(chatId, missing);
  }
}

function getQueuedMessage(item: DatabaseItem): LocalMessage | undefined {
  if (item.type === 'edit') return item.payload.shown;
  if (item.type === 'remove') return undefined;
  const { message } = item.payload;
  return message.syncStatus === 'failed' ? { ...message, syncStatus: 'pending' } : message;
}

function isNewerThanStored(
  item: DatabaseItem,
  message: LocalMessage,
  stored: LocalMessage | undefined,
): boolean {
  if (!stored) return true;
  // Normally the stored message is newer. The status "local" is an exception: such a message was
  // stored before its text was checked, and the queue contains the same message after the check.
  const isStoredUnchecked = item.type === 'send' && stored.syncStatus === 'local';
  return isStoredUnchecked && message.syncStatus !== 'local';
}

/** Applies the queued edits in their order, and returns the changed messages. */
async function applyEdits(
  messages: Messages,
  items: DatabaseItem[],
  storedById: ReadonlyMap<string, LocalMessage>,
): Promise<LocalMessage[]> {
  const editedById = new Map<string, LocalMessage>();
  for (const { type, payload } of items) {
    const message = editedById.get(payload.messageId) ?? storedById.get(payload.messageId);
    if (type === 'edit' && message)
      editedById.set(message.id, applyMessageChange(message, payload));
  }
  for (const message of editedById.values()) {
    const { id, content, version, syncStatus } = message;
    const isUnchanged = message === storedById.get(id);
    if (isUnchanged) continue;
    // eslint-disable-next-line no-restricted-syntax -- the lint rule sends other callers to this file
    await messages.update(id, { content, version, syncStatus });
  }
  return [...editedById.values()];
}

/** Applies queued edits to messages that do not come from the database. */
export function applyQueuedEdits(messages: LocalMessage[]): LocalMessage[] {
  const edits = OfflineQueue.getItemsOf(getUserId()).filter((item) => item.type === 'edit');
  if (edits.length === 0) return messages;
  return messages.map((message) =>
    edits
      .filter((edit) => getMessageId(edit) === message.id)
      .reduce((current, { payload }) => applyMessageChange(current, payload), message),
  );
}
