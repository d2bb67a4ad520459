import {
  batchUpdateSyncStatus,
  deleteAfter,
  deleteByIds,
  getIdsOfMessagesDeletedOnDevice,
  replaceContentWithoutUpload,
  update,
  updateContent,
  updateSyncStatus,
} from './changes';
import { getChatDateTargets } from './chatDays';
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
  getVisibleTransferMessages,
  searchMessages,
} from './searches';
import { getSyncMeta, markMigrated, needsMigration, updateSyncMeta } from './syncMeta';

/** All operations on stored messages. The first parameter of each is the database to use. */
const MESSAGE_REPOSITORY_METHODS = {
  insert,
  insertBatch,

  // These functions also return messages from before the last clearing of their chat. If a chat was
  // cleared on another device, its old messages are hidden on this device, but still stored.
  getById,
  getByIds,
  getAllMessages,
  getLatest,
  getLatestByRole,
  getOldest,
  getPendingMessages,
  getFailedMessages,
  getPendingCount,
  getAllChatIds,
  getChatList,
  getBrokenQuoteMessages,

  // These functions return only messages that are newer than the last clearing of their chat. Older
  // messages may still be stored, but the user must not see them.
  getCount,
  getMessages,
  getMessageWindow,
  getChatDateTargets,
  getVisibleTransferMessages,
  getGiftMessages,
  getMemberMessages,
  searchMessages,

  update,
  updateContent,
  replaceContentWithoutUpload,
  updateSyncStatus,
  batchUpdateSyncStatus,

  delete: (db: DatabaseOrTransaction, messageId: string): Promise<void> =>
    deleteByIds(db, [messageId]),
  deleteByIds,
  deleteAfter,
  deleteAllByChatId,
  deleteOlderThan,
  getDeletedIds: getIdsOfMessagesDeletedOnDevice,

  getSyncMeta,
  updateSyncMeta,
  markMigrated,
  needsMigration,
  getCompleteRanges: readFullyDownloadedTimeRanges,
  addCompleteRange: markTimeRangeAsFullyDownloaded,
};

/**
 * The functions of `MESSAGE_REPOSITORY_METHODS` without their first parameter `db`, which
 * `createOperations` provides.
 */
export type MessageOperations = {
  [
    Name in keyof typeof MESSAGE_REPOSITORY_METHODS
  ]: (typeof MESSAGE_REPOSITORY_METHODS)[Name] extends (
    db: DatabaseOrTransaction,
    ...params: infer Params
  ) => infer Result
    ? (...params: Params) => Result
    : never;
};

/** Binds all operations to `db`, which is either the database or a running transaction. */
function createOperations(db: DatabaseOrTransaction): MessageOperations {
  const bound = Object.entries(MESSAGE_REPOSITORY_METHODS).map(([name, operation]) => [
    name,
    (...params: unknown[]) => (operation as (...all: unknown[]) => unknown)(db, ...params),
  ]);
  // `Object.fromEntries` loses the types of the functions, so this needs a cast.
  return Object.fromEntries(bound) as MessageOperations;
}

/**
 * Reads and writes stored messages and the sync records of chats. Use this object for all access to
 * these tables. Messages are sorted by time, then by id.
 *
 * After a chat was cleared, the table may still contain its old messages.
 * `MESSAGE_REPOSITORY_METHODS` says which functions return them.
 */
export const MessageRepository = {
  ...createOperations(databaseOpenedOnDemand),
  /**
   * Runs a callback as one transaction, which blocks all other access. In the callback, use only
   * the operations of its parameter `messages`, because other operations would wait forever for the
   * end of the transaction. Do not wait for the network in the callback.
   */
  inTransaction: <Result>(
    work: (messages: MessageOperations) => Promise<Result>,
  ): Promise<Result> =>
    runInTransaction(databaseOpenedOnDemand, (db) => work(createOperations(db))),
};
