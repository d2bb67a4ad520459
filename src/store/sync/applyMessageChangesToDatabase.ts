/* eslint-disable no-restricted-syntax -- only `writeMessagesToDatabase` uses this file, and the rule recommends that function */
import type { LocalMessage } from '@/model';
import { applyMessageChange, type MessageChange } from '../messages/messageChange';
import type { MessageOperations } from '../messages/MessageRepository';

export type MessageDatabaseChange = { chatId: string; messageId: string } & (
  | { kind: 'insert'; message: LocalMessage }
  /** Never replaces a stored message, which may be newer. */
  | { kind: 'insertIfMissing'; message: LocalMessage }
  | { kind: 'edit'; change: MessageChange }
  | { kind: 'delete' }
);

/**
 * Applies writes from the offline queue to the database: first deletions, then inserts, then edits.
 * Returns the messages for which there was an edit, even if it had no effect. Call this in a
 * transaction. Applying the same writes again after a crash does no harm.
 */
export async function applyMessageChangesToDatabase(
  repository: MessageOperations,
  writes: MessageDatabaseChange[],
): Promise<LocalMessage[]> {
  const deletions = writes.filter(({ kind }) => kind === 'delete');
  await repository.deleteByIds(deletions.map(({ messageId }) => messageId));

  const ids = [...new Set(writes.map(({ messageId }) => messageId))];
  // Skip inserts and edits of deleted messages. `getDeletedIds` also returns the ids of messages
  // that were deleted before they were stored.
  const deletedIds = await repository.getDeletedIds(ids);
  const remainingWrites = writes.filter(({ messageId }) => !deletedIds.has(messageId));
  const storedMessages = await repository.getByIds(ids);
  const insertedMessages = await insertMessages(repository, remainingWrites, storedMessages);
  const currentMessages = [...storedMessages, ...insertedMessages];
  return applyMessageEdits(repository, remainingWrites, currentMessages);
}

/**
 * Inserts the queued messages that are not stored yet, and replaces stored messages whose text was
 * moderated in the meantime. Returns the messages that it has written.
 */
async function insertMessages(
  repository: MessageOperations,
  writes: MessageDatabaseChange[],
  storedMessages: LocalMessage[],
): Promise<LocalMessage[]> {
  const currentById = new Map(storedMessages.map((message) => [message.id, message]));
  const insertedByChat = new Map<string, LocalMessage[]>();
  for (const write of writes) {
    if (write.kind !== 'insert' && write.kind !== 'insertIfMissing') continue;
    const { chatId, message } = write;
    const current = currentById.get(message.id);
    const canReplace = write.kind === 'insert' && wasModeratedAfterStoring(current, message);
    if (current && !canReplace) continue;
    currentById.set(message.id, message);
    insertedByChat.set(chatId, [...(insertedByChat.get(chatId) ?? []), message]);
  }
  for (const [chatId, messages] of insertedByChat) {
    await repository.insertBatch(chatId, messages);
  }
  return [...insertedByChat.values()].flat();
}

/**
 * Whether the text of `message` was moderated after the message was stored. Before the moderation,
 * the sync status is "local".
 */
const wasModeratedAfterStoring = (
  stored: LocalMessage | undefined,
  message: LocalMessage,
): boolean => stored?.syncStatus === 'local' && message.syncStatus !== 'local';

/** Applies the queued edits to the stored messages, in the order of the queue. */
async function applyMessageEdits(
  repository: MessageOperations,
  writes: MessageDatabaseChange[],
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
    // `applyMessageChange` returns the same object if an edit has no effect.
    const isUnchanged = message === currentById.get(message.id);
    if (isUnchanged) continue;
    // These are all fields that `applyMessageChange` changes.
    const { content, version, syncStatus } = message;
    await repository.update(message.id, { content, version, syncStatus });
  }
  return [...editedById.values()];
}
