import type { LocalMessage } from '@/model';
import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { syncServerMessageFavorites } from '../../favorites/favoritesList';
import { MessageRepository } from '../../messages/MessageRepository';
import { getQueuedDeletionIds } from '../offlineQueue';
import { applyQueuedEdits } from '../queuedWrites';
import { normalizeServerMessages } from '../serverMessages';
import type { FetchedBackendMessage, ServerChat } from '../serverTypes';
import { replaceContentIfRecalled } from './serverRecalls';
import {
  storePageInDatabase,
  type ServerMessagePage,
  type StoredMessagePage,
} from './storePageInDatabase';

/**
 * Merges a page of server messages with the deletions and newer changes on this device. Stores the
 * merged messages if the database is ready, and returns them in any case.
 */
export async function storeServerMessagePage(
  { chatId, cid }: ServerChat,
  page: ServerMessagePage,
): Promise<StoredMessagePage> {
  const unchanged = page.messages.filter(
    ({ clientMessageId }) => !page.changedIds.has(clientMessageId),
  );
  // Do this before the first `await`, during which another user could sign in.
  syncServerMessageFavorites(unchanged, cid);
  if (!shouldUseDatabase(chatId)) {
    return { messages: applyQueuedChanges(chatId, page.messages), repaired: [] };
  }
  return MessageRepository.inTransaction((messages) => storePageInDatabase(messages, chatId, page));
}

/**
 * Applies the deletions and edits in the offline queue to a page from the server. While the
 * database is not ready, new changes on this device are only in the queue. Returns the messages
 * oldest first.
 */
function applyQueuedChanges(chatId: string, newestFirst: FetchedBackendMessage[]): LocalMessage[] {
  const deletedIds = getQueuedDeletionIds(chatId);
  const remaining = newestFirst.filter(({ clientMessageId: id }) => !deletedIds.has(id)).reverse();
  const messages = normalizeServerMessages(chatId, remaining).map(replaceContentIfRecalled);
  return applyQueuedEdits(messages);
}
