import {
  batchUpdateSyncStatus,
  deleteAfter,
  deleteAllByChatId,
  deleteMessage,
  deleteOlderThan,
  update,
  updateContent,
  updateSyncStatus,
} from './changes';
import { insert, insertBatch } from './insert';
import { getChatDateTargets, getMessages, getMessageWindow } from './pages';
import {
  getAllChatIds,
  getAllMessages,
  getById,
  getByIds,
  getChatList,
  getCount,
  getFailedMessages,
  getLatest,
  getLatestByRole,
  getOldest,
  getPendingCount,
  getPendingMessages,
} from './reads';
import {
  getBrokenQuoteMessages,
  getGiftMessages,
  getMemberMessages,
  getVisibleTransferMessages,
  searchMessages,
} from './searches';
import { getSyncMeta, markMigrated, needsMigration, updateSyncMeta } from './syncMeta';

/**
 * The one way to read and write the stored messages and the chats' sync records. Messages are
 * ordered by their time and then by their id. A clear of a chat hides what was created up to it.
 */
export const MessageRepository = {
  insert,
  insertBatch,
  getMessages,
  getMessageWindow,
  getChatDateTargets,
  getVisibleTransferMessages,
  getGiftMessages,
  getMemberMessages,
  searchMessages,
  getById,
  getByIds,
  getBrokenQuoteMessages,
  getAllMessages,
  getCount,
  getLatest,
  getLatestByRole,
  getOldest,
  updateSyncStatus,
  batchUpdateSyncStatus,
  getPendingMessages,
  getFailedMessages,
  getPendingCount,
  updateContent,
  update,
  delete: deleteMessage,
  deleteAllByChatId,
  deleteOlderThan,
  deleteAfter,
  getAllChatIds,
  getChatList,
  getSyncMeta,
  updateSyncMeta,
  markMigrated,
  needsMigration,
};
