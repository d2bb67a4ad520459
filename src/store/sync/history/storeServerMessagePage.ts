import type { LocalMessage } from '@/model';
import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { syncServerMessageFavorites } from '../../favorites/favoritesList';
import type { MessageTimeRange } from '../../messages/downloadedHistoryRanges';
import { MessageRepository, type MessageOperations } from '../../messages/MessageRepository';
import { getQueuedDeletionIds, queueDeleteMessage } from '../offlineQueue';
import { applyQueuedEdits } from '../queuedWrites';
import { hasRequestInFlight } from '../messageRequestsInFlight';
import { normalizeServerMessages, repairBrokenMessages } from '../serverMessages';
import type { FetchedBackendMessage } from '../serverTypes';
import { mergeWithStoredMessage, replaceContentIfRecalled } from './serverRecalls';

/*
 * Stores messages from the server. For each message, the first matching rule applies:
 *
 * 1. Deleted on this device: ignore the server's copy.
 * 2. Changed on this device since the request, or being uploaded now: keep the device's copy.
 * 3. Stored on this device: merge both copies, and keep edits and recalls that are not uploaded yet.
 * 4. New: store the server's copy.
 */

/** A chat that has a conversation on the server. */
export interface ServerChat {
  chatId: string;
  cid: string;
}

interface ServerMessagePage {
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

/** Stores a page of server messages, and returns the messages to show. */
export async function storeServerMessagePage(
  chat: ServerChat,
  page: ServerMessagePage,
): Promise<StoredMessagePage> {
  const { chatId, cid } = chat;
  const { changedIds, completeRange } = page;
  const unchanged = page.messages.filter(({ clientMessageId }) => !changedIds.has(clientMessageId));
  syncServerMessageFavorites(unchanged, cid);
  if (!shouldUseDatabase(chatId)) {
    return { messages: applyQueuedWritesToPage(chatId, page.messages), repaired: [] };
  }
  return MessageRepository.inTransaction(async (repository) => {
    const storedPage = await storePageMessages(repository, chatId, page);
    if (completeRange) await repository.addCompleteRange(chatId, completeRange);
    return storedPage;
  });
}

/**
 * Applies the deletions and edits in the offline queue to a page from the server. Returns the
 * messages oldest first. Used while the database is not ready, because new changes on this device
 * are then only in the queue.
 */
function applyQueuedWritesToPage(
  chatId: string,
  newestFirst: FetchedBackendMessage[],
): LocalMessage[] {
  const deletedIds = getQueuedDeletionIds(chatId);
  const remaining = newestFirst.filter(({ clientMessageId: id }) => !deletedIds.has(id)).reverse();
  const messages = normalizeServerMessages(chatId, remaining).map(replaceContentIfRecalled);
  return applyQueuedEdits(messages);
}

async function storePageMessages(
  repository: MessageOperations,
  chatId: string,
  page: ServerMessagePage,
): Promise<StoredMessagePage> {
  if (page.messages.length === 0) return { messages: [], repaired: [] };
  const ids = page.messages.map(({ clientMessageId }) => clientMessageId);
  const deletedOnDeviceIds = await repository.getDeletedIds(ids);
  for (const id of deletedOnDeviceIds) {
    // If the message was deleted before the page was requested, another device may have uploaded it
    // again, or the server has not deleted it yet. So delete it on the server once more.
    if (!page.changedIds.has(id)) queueDeleteMessage(chatId, id);
  }
  const deletedIds = new Set([...deletedOnDeviceIds, ...getQueuedDeletionIds(chatId)]);
  const oldestFirst = page.messages
    .filter(({ clientMessageId }) => !deletedIds.has(clientMessageId))
    .reverse();

  const quotedIds = oldestFirst.flatMap(({ quotedClientMessageId }) => quotedClientMessageId ?? []);
  const storedMessages = await repository.getByIds([...new Set([...ids, ...quotedIds])]);
  const storedById = new Map(storedMessages.map((message) => [message.id, message]));
  const messages = normalizeServerMessages(chatId, oldestFirst, storedMessages).flatMap(
    (message) => chooseMessageVersion(message, storedById.get(message.id), page.changedIds) ?? [],
  );
  // Write only messages that differ from the copies on this device. If the device's copy is newer,
  // `messages` contains that copy, so it is not overwritten.
  const changed = messages.filter(
    (message) => !isMessageUnchanged(message, storedById.get(message.id)),
  );
  // eslint-disable-next-line no-restricted-syntax -- if this fails, the server still has the messages
  await repository.insertBatch(chatId, changed);
  const added = changed.filter(({ id }) => !storedById.has(id));
  return { messages, repaired: await fillInQuotedMessages(repository, chatId, added) };
}

/**
 * Returns the version of a server message to store: the device's copy (`stored`) if that is newer,
 * or else the server's message, merged with the copy if there is one. Returns undefined if the
 * message has changed on this device since the request, but is not stored.
 */
function chooseMessageVersion(
  message: LocalMessage,
  stored: LocalMessage | undefined,
  changedIds: ReadonlySet<string>,
): LocalMessage | undefined {
  const isNewerOnDevice = changedIds.has(message.id) || hasRequestInFlight(message.id);
  if (isNewerOnDevice) return stored;
  return stored ? mergeWithStoredMessage(message, stored) : replaceContentIfRecalled(message);
}

/** Compares only the fields that can change on the server after the first upload. */
const isMessageUnchanged = (message: LocalMessage, stored: LocalMessage | undefined): boolean =>
  stored !== undefined &&
  message.content === stored.content &&
  message.createdAt === stored.createdAt &&
  message.syncStatus === stored.syncStatus &&
  message.serverMessageId === stored.serverMessageId;

/**
 * Completes quotes in stored messages when the quoted messages have arrived. `added` are the new
 * messages. Returns the completed messages.
 */
async function fillInQuotedMessages(
  repository: MessageOperations,
  chatId: string,
  added: LocalMessage[],
): Promise<LocalMessage[]> {
  const addedIds = added.map(({ id }) => id);
  const broken = await repository.getBrokenQuoteMessages(chatId, addedIds);
  const repaired = repairBrokenMessages(chatId, broken, added);
  for (const { id, content } of repaired) await repository.replaceContentWithoutUpload(id, content);
  // Read the repaired messages again, because `replaceContentWithoutUpload` has also changed their
  // `version`.
  return repository.getByIds(repaired.map(({ id }) => id));
}
