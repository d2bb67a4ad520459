import type { LocalMessage } from '@/model';
import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { syncServerMessageFavorites } from '../../favorites/favoritesList';
import type { HistoryRange } from '../../messages/completeRanges';
import { MessageRepository, type Messages } from '../../messages/MessageRepository';
import { OfflineQueue, queueDeleteMessage } from '../offlineQueue';
import { hasRequestInFlight } from '../requestsInFlight';
import { normalizeServerMessages, repairBrokenMessages } from '../serverMessages';
import type { ServerMessage } from '../serverTypes';
import { applyQueuedEdits } from '../writeMessages';
import { applyRecallFlag, mergeWithStored } from './serverRecalls';

/** A chat that has a conversation on the server. */
export interface ServerChat {
  chatId: string;
  cid: string;
}

interface ServerPage {
  /** Newest first. */
  messages: ServerMessage[];
  /**
   * The time range for which the page contains all messages. If set, the range is recorded as
   * complete.
   */
  completeRange?: HistoryRange;
  /** Ids of messages that have changed on this device since the page was requested. */
  changedIds: ReadonlySet<string>;
}

export interface StoredPage {
  /** The messages of the page as they are now stored on this device, oldest first. */
  messages: LocalMessage[];
  /**
   * Other messages of the chat whose quotes are now complete, because this page contains the quoted
   * messages.
   */
  repaired: LocalMessage[];
}

/**
 * Stores a page of server messages, and returns the messages to show. Keeps edits and deletions on
 * this device that the server does not have yet.
 */
export async function storeServerPage(chat: ServerChat, page: ServerPage): Promise<StoredPage> {
  const { chatId, cid } = chat;
  const { changedIds, completeRange } = page;
  const unchanged = page.messages.filter(({ clientMessageId }) => !changedIds.has(clientMessageId));
  syncServerMessageFavorites(unchanged, cid);
  if (!shouldUseDatabase(chatId)) {
    return { messages: getMessagesWithoutDatabase(chatId, page.messages), repaired: [] };
  }
  return MessageRepository.inTransaction(async (repository) => {
    const storedPage = await storePageMessages(repository, chatId, page);
    if (completeRange) await repository.addCompleteRange(chatId, completeRange);
    return storedPage;
  });
}

/**
 * Returns the messages to show while the database is not ready, oldest first. Applies the deletions
 * and edits that are in the offline queue, but stores nothing.
 */
function getMessagesWithoutDatabase(chatId: string, newestFirst: ServerMessage[]): LocalMessage[] {
  const queuedIds = getQueuedDeletionIds(chatId);
  const remaining = newestFirst.filter(({ clientMessageId: id }) => !queuedIds.has(id)).reverse();
  const messages = normalizeServerMessages(chatId, remaining).map(applyRecallFlag);
  return applyQueuedEdits(messages);
}

async function storePageMessages(
  repository: Messages,
  chatId: string,
  page: ServerPage,
): Promise<StoredPage> {
  if (page.messages.length === 0) return { messages: [], repaired: [] };
  const ids = page.messages.map(({ clientMessageId }) => clientMessageId);
  const deletedIds = await repository.getDeletedIds(ids);
  const queuedIds = getQueuedDeletionIds(chatId);
  const restoredIds = ids.filter((id) => deletedIds.has(id) && !queuedIds.has(id));
  requeueDeletions(chatId, restoredIds, page.changedIds);
  const remaining = page.messages
    .filter(({ clientMessageId: id }) => !deletedIds.has(id) && !queuedIds.has(id))
    .reverse();
  const quotedIds = remaining.flatMap(({ quotedClientMessageId }) => quotedClientMessageId ?? []);
  const storedMessages = await repository.getByIds([...new Set([...ids, ...quotedIds])]);
  const storedById = new Map(storedMessages.map((message) => [message.id, message]));

  const messages = normalizeServerMessages(chatId, remaining, storedMessages).flatMap((message) => {
    const stored = storedById.get(message.id);
    const isNewerOnDevice = page.changedIds.has(message.id) || hasRequestInFlight(message.id);
    // Show the message as it is on this device, because the server's copy is older. If the user has
    // deleted the message here, show nothing.
    if (isNewerOnDevice) return stored ?? [];
    return stored ? mergeWithStored(message, stored) : applyRecallFlag(message);
  });
  // Write only changed messages. For messages that are newer on this device, `messages` contains
  // the stored version, so they count as unchanged.
  const changed = messages.filter((message) => !isSameMessage(message, storedById.get(message.id)));
  // eslint-disable-next-line no-restricted-syntax -- if this fails, the server still has the messages
  await repository.insertBatch(chatId, changed);
  const added = changed.filter(({ id }) => !storedById.has(id));
  return { messages, repaired: await repairQuotes(repository, chatId, added) };
}

/**
 * Queues messages for another deletion on the server: they were deleted, but another device has
 * uploaded them again. Skips messages that have changed on this device since the page was
 * requested, because the page may be older than their deletion.
 */
function requeueDeletions(
  chatId: string,
  restoredIds: string[],
  changedIds: ReadonlySet<string>,
): void {
  restoredIds.filter((id) => !changedIds.has(id)).forEach((id) => queueDeleteMessage(chatId, id));
}

/** Returns the ids of deleted messages that the server may still have. */
function getQueuedDeletionIds(chatId: string): ReadonlySet<string> {
  const queuedDeletions = OfflineQueue.getQueue().filter(
    (item) => item.chatId === chatId && item.type === 'delete',
  );
  return new Set(queuedDeletions.map(({ payload }) => payload.messageId));
}

const isSameMessage = (message: LocalMessage, stored: LocalMessage | undefined): boolean =>
  stored !== undefined &&
  message.content === stored.content &&
  message.createdAt === stored.createdAt &&
  message.syncStatus === stored.syncStatus &&
  message.serverMessageId === stored.serverMessageId;

/**
 * Completes stored quotes whose quoted message was missing until now. `added` are the messages that
 * were just added. Returns the messages that contain these quotes.
 */
async function repairQuotes(
  repository: Messages,
  chatId: string,
  added: LocalMessage[],
): Promise<LocalMessage[]> {
  const addedIds = added.map(({ id }) => id);
  const broken = await repository.getBrokenQuoteMessages(chatId, addedIds);
  const repaired = repairBrokenMessages(chatId, broken, added);
  for (const { id, content } of repaired) {
    const keepStatus = true;
    // eslint-disable-next-line no-restricted-syntax -- the message is in the database, see above
    await repository.updateContent(id, content, keepStatus);
  }
  // Read the messages again, because `updateContent` has changed their versions.
  return repository.getByIds(repaired.map(({ id }) => id));
}
