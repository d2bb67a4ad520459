import type { LocalMessage } from '@/model';
import type { MessageTimeRange } from '../../messages/timeRanges';
import type { MessageOperations } from '../../messages/MessageRepository';
import { getQueuedDeletionIds, queueDeleteMessage } from '../offlineQueue';
import { repairBrokenMessages } from '../serverMessages';
import type { FetchedBackendMessage } from '../serverTypes';
import { mergeServerMessages } from './mergeServerMessages';

export interface ServerMessagePage {
  /** Newest first. */
  messages: FetchedBackendMessage[];
  /**
   * The time range that this page covers without gaps. The app records this range, and later reads
   * its messages from the device.
   */
  completeRange?: MessageTimeRange;
  /**
   * Ids of messages that have changed on this device since the page was requested. The page
   * contains old versions of these messages.
   */
  changedIds: ReadonlySet<string>;
}

export interface StoredMessagePage {
  /** The messages of the page as they are now stored on this device, oldest first. */
  messages: LocalMessage[];
  /**
   * Other messages of the chat that quote a message of this page. Their quotes were incomplete
   * before this page was fetched.
   */
  repaired: LocalMessage[];
}

/** Merges a page of server messages into the database. Call this in a transaction. */
export async function storePageInDatabase(
  repository: MessageOperations,
  chatId: string,
  page: ServerMessagePage,
): Promise<StoredMessagePage> {
  const { messages, completeRange, changedIds } = page;
  const pageIds = messages.map(({ clientMessageId }) => clientMessageId);
  const deletedIds = await repository.getDeletedIds(pageIds);
  for (const id of deletedIds) {
    // If the message was already deleted before the request, delete it again on the server: either
    // another device has uploaded it again, or the server has not received the deletion.
    const wasDeletedBeforeRequest = !changedIds.has(id);
    if (wasDeletedBeforeRequest) queueDeleteMessage(chatId, id);
  }
  const queuedDeletionIds = getQueuedDeletionIds(chatId);
  const oldestFirst = messages
    .filter(({ clientMessageId: id }) => !deletedIds.has(id) && !queuedDeletionIds.has(id))
    .reverse();
  const storedPage = await storeMessages(repository, chatId, oldestFirst, changedIds);
  if (completeRange) await repository.addCompleteRange(chatId, completeRange);
  return storedPage;
}

/** Merges the messages with their copies on this device, and stores those that differ. */
async function storeMessages(
  repository: MessageOperations,
  chatId: string,
  oldestFirst: FetchedBackendMessage[],
  changedIds: ReadonlySet<string>,
): Promise<StoredMessagePage> {
  if (oldestFirst.length === 0) return { messages: [], repaired: [] };
  const idsToRead = oldestFirst.flatMap(({ clientMessageId, quotedClientMessageId }) =>
    quotedClientMessageId ? [clientMessageId, quotedClientMessageId] : clientMessageId,
  );
  const storedMessages = await repository.getByIds([...new Set(idsToRead)]);
  const merged = mergeServerMessages(chatId, oldestFirst, storedMessages, changedIds);
  // eslint-disable-next-line no-restricted-syntax -- no need for `writeMessagesToDatabase`: if this fails, the server still has the messages
  await repository.insertBatch(chatId, merged.messagesToWrite);
  const repaired = await fillInQuotedMessages(repository, chatId, merged.newMessages);
  return { messages: merged.messages, repaired };
}

/**
 * Completes quotes in stored messages when the quoted messages have arrived. `newMessages` are the
 * messages that have arrived. Returns the completed messages.
 */
async function fillInQuotedMessages(
  repository: MessageOperations,
  chatId: string,
  newMessages: LocalMessage[],
): Promise<LocalMessage[]> {
  const newIds = newMessages.map(({ id }) => id);
  const broken = await repository.getBrokenQuoteMessages(chatId, newIds);
  const repaired = repairBrokenMessages(chatId, broken, newMessages);
  for (const { id, content } of repaired) await repository.replaceContentWithoutUpload(id, content);
  // Read the repaired messages again, because `replaceContentWithoutUpload` has also changed their
  // `version`.
  return repository.getByIds(repaired.map(({ id }) => id));
}
