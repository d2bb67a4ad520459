import type { LocalMessage } from '@/model';
import { applyMessageChange, type MessageChange } from '../messages/messageChange';
import type { MessageOperations } from '../messages/MessageRepository';

/** A change of a message in the database. */
export type MessageWrite = { chatId: string; messageId: string } & (
  | { kind: 'insert'; message: LocalMessage }
  /** Never replaces a stored message, which may be newer. */
  | { kind: 'insertIfMissing'; message: LocalMessage }
  | { kind: 'edit'; change: MessageChange }
  | { kind: 'delete' }
);

/**
 * Applies writes from the offline queue to the database. Call this in a transaction. If there are
 * several writes for a message:
 *
 * 1. A deleted message stays deleted. All its other writes are ignored.
 * 2. An insert does not replace a stored message, unless the text was moderated in the meantime.
 * 3. Edits are applied last, in the order of the queue.
 *
 * Returns the edited messages, including those whose edits had no effect.
 */
export async function applyMessageWrites(
  repository: MessageOperations,
  writes: MessageWrite[],
): Promise<LocalMessage[]> {
  const deletions = writes.filter(({ kind }) => kind === 'delete');
  // eslint-disable-next-line no-restricted-syntax -- only called by `writeMessages`, which the rule recommends
  await repository.deleteByIds(deletions.map(({ messageId }) => messageId));

  const ids = [...new Set(writes.map(({ messageId }) => messageId))];
  const deletedIds = await repository.getDeletedIds(ids);
  const remainingWrites = writes.filter(({ messageId }) => !deletedIds.has(messageId));
  const storedMessages = await repository.getByIds(ids);
  const insertedMessages = await insertMessages(repository, remainingWrites, storedMessages);
  const currentMessages = [...storedMessages, ...insertedMessages];
  return applyMessageEdits(repository, remainingWrites, currentMessages);
}

/**
 * Inserts the queued messages, except those whose stored version is newer. Returns the inserted
 * messages.
 */
async function insertMessages(
  repository: MessageOperations,
  writes: MessageWrite[],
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
    // eslint-disable-next-line no-restricted-syntax -- only called by `writeMessages`, which the rule recommends
    await repository.insertBatch(chatId, messages);
  }
  return [...insertedByChat.values()].flat();
}

/**
 * Whether the queued `message` is newer than the stored one, because its text was moderated in the
 * meantime. Until the moderation, a message has the status "local".
 */
const wasModeratedAfterStoring = (
  stored: LocalMessage | undefined,
  message: LocalMessage,
): boolean => stored?.syncStatus === 'local' && message.syncStatus !== 'local';

/**
 * Applies the queued edits to the stored messages, in the order of the queue. Returns the edited
 * messages.
 */
async function applyMessageEdits(
  repository: MessageOperations,
  writes: MessageWrite[],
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
    // eslint-disable-next-line no-restricted-syntax -- only called by `writeMessages`, which the rule recommends
    await repository.update(id, { content, version, syncStatus });
  }
  return [...editedById.values()];
}
