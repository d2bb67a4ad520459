import { batchUpdateSyncStatus, update, updateContent, updateSyncStatus } from './changes';
import { getChatDateTargets } from './chatDays';
import { deleteAfter, deleteMessagesByIds, getIdsOfMessagesDeletedOnDevice } from './deletions';
import {
  markTimeRangeAsFullyDownloaded,
  readFullyDownloadedTimeRanges,
} from './downloadedHistoryRanges';
import {
  databaseOpenedOnDemand,
  runInTransaction,
  type DatabaseOrTransaction,
} from './sqlExecutor';
import { deleteAllByChatId, deleteOlderThan } from './freeSpace';
import { insert, insertBatch } from './insert';
import { getMessages, getMessageWindow } from './pages';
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
  getMessagesByActionType,
  getVisibleTransferMessages,
  searchMessages,
} from './searches';
import { getSyncMeta, markMigrated, needsMigration, updateSyncMeta } from './syncMeta';

/**
 * Returns the operations on stored messages and sync records. "Hidden" messages are from before the
 * last clearing of their chat, but may still be stored.
 */
function createMessageOperations(db: DatabaseOrTransaction) {
  const bind =
    <Params extends unknown[], Result>(
      operation: (db: DatabaseOrTransaction, ...params: Params) => Result,
    ) =>
    (...params: Params): Result =>
      operation(db, ...params);

  return {
    insert: bind(insert),
    insertBatch: bind(insertBatch),

    // The functions from here to `getCount` ignore messages from before the chat was last cleared.
    getMessages: bind(getMessages),
    getMessageWindow: bind(getMessageWindow),
    getChatDateTargets: bind(getChatDateTargets),
    getVisibleTransferMessages: bind(getVisibleTransferMessages),
    getGiftMessages: bind(getGiftMessages),
    getMemberMessages: bind(getMemberMessages),
    getMessagesByActionType: bind(getMessagesByActionType),
    searchMessages: bind(searchMessages),
    /** Counts the visible messages of a chat. */
    getCount: bind(getCount),

    /** Returns the message with the given id, even if it is hidden. */
    getById: bind(getById),
    /** Returns the messages with the given ids, including hidden ones. */
    getByIds: bind(getByIds),
    /** Returns all messages of a chat, including hidden ones. */
    getAllMessages: bind(getAllMessages),
    /** Returns the newest message of a chat, even if it is hidden. */
    getLatest: bind(getLatest),
    /** Returns the newest message of a chat from one sender type, even if it is hidden. */
    getLatestByRole: bind(getLatestByRole),
    /** Returns the oldest message of a chat, even if it is hidden. */
    getOldest: bind(getOldest),
    /** Returns an entry for each chat that has messages, including chats with only hidden ones. */
    getChatList: bind(getChatList),
    getAllChatIds: bind(getAllChatIds),
    // The remaining functions of this group also return or count hidden messages.
    /** Returns the newest messages that are not uploaded yet, by default at most 50. */
    getPendingMessages: bind(getPendingMessages),
    /** Returns the oldest messages whose upload has failed, by default at most 50. */
    getFailedMessages: bind(getFailedMessages),
    getPendingCount: bind(getPendingCount),
    getBrokenQuoteMessages: bind(getBrokenQuoteMessages),

    update: bind(update),
    updateContent: bind(updateContent),
    /** Replaces the content, but leaves the sync status unchanged. */
    replaceContentWithoutUpload: (messageId: string, content: string): Promise<void> =>
      updateContent(db, messageId, content, true),
    updateSyncStatus: bind(updateSyncStatus),
    batchUpdateSyncStatus: bind(batchUpdateSyncStatus),

    delete: (messageId: string): Promise<void> => deleteMessagesByIds(db, [messageId]),
    deleteByIds: bind(deleteMessagesByIds),
    deleteAfter: bind(deleteAfter),
    getDeletedIds: bind(getIdsOfMessagesDeletedOnDevice),
    /** Frees space on this device. The server keeps the messages. */
    deleteAllByChatId: bind(deleteAllByChatId),
    /** Frees space on this device. The server keeps the messages. */
    deleteOlderThan: bind(deleteOlderThan),

    getSyncMeta: bind(getSyncMeta),
    updateSyncMeta: bind(updateSyncMeta),
    markMigrated: bind(markMigrated),
    needsMigration: bind(needsMigration),
    getCompleteRanges: bind(readFullyDownloadedTimeRanges),
    addCompleteRange: bind(markTimeRangeAsFullyDownloaded),
  };
}

export type MessageOperations = ReturnType<typeof createMessageOperations>;

/**
 * Reads and writes stored messages and the sync records of chats. Use this object for all access to
 * these tables. Messages are sorted by time, then by id.
 */
export const MessageRepository = {
  ...createMessageOperations(databaseOpenedOnDemand),
  /**
   * Runs `work` as one transaction, which blocks all other access, so do not wait for the network
   * in `work`. Use only the parameter `messages` of `work`: the operations of `MessageRepository`
   * would wait forever.
   */
  inTransaction: <Result>(
    work: (messages: MessageOperations) => Promise<Result>,
  ): Promise<Result> =>
    runInTransaction(databaseOpenedOnDemand, (transaction) =>
      work(createMessageOperations(transaction)),
    ),
};
