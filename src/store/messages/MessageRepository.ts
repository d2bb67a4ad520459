import {
  batchUpdateSyncStatus,
  deleteAfter,
  deleteAllByChatId,
  deleteMessage,
  deleteByIds,
  deleteOlderThan,
  getDeletedIds,
  update,
  updateContent,
  updateSyncStatus,
} from './changes';
import { addCompleteRange, getCompleteRanges } from './completeRanges';
import { runInTransaction, sharedExecutor, type SqlExecutor } from './executor';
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

const messageOperations = {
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
  deleteByIds,
  getDeletedIds,
  deleteAllByChatId,
  deleteOlderThan,
  deleteAfter,
  getAllChatIds,
  getChatList,
  getSyncMeta,
  updateSyncMeta,
  markMigrated,
  needsMigration,
  getCompleteRanges,
  addCompleteRange,
};

type Operations = typeof messageOperations;

/**
 * The operations on stored messages. They lack their first parameter, the SQL executor, because
 * `MessageRepository` passes it.
 */
export type Messages = {
  [Name in keyof Operations]: Operations[Name] extends (
    db: SqlExecutor,
    ...params: infer Params
  ) => infer Result
    ? (...params: Params) => Result
    : never;
};

const bindOperations = (db: SqlExecutor): Messages =>
  Object.fromEntries(
    Object.entries(messageOperations).map(([name, operation]) => [
      name,
      (operation as (db: SqlExecutor, ...params: unknown[]) => unknown).bind(null, db),
    ]),
  ) as Messages;

/**
 * Reads and writes stored messages and the sync records of chats. Use this object for all access to
 * these tables. Messages are sorted by time, then by id. Messages from before the last clearing of
 * their chat are hidden.
 */
export const MessageRepository = {
  ...bindOperations(sharedExecutor),
  /**
   * Runs a callback as one transaction, which blocks all other access. In the callback, use only
   * the operations that it receives, because all others would wait forever for the end of the
   * transaction. Do not wait for the network in the callback.
   */
  inTransaction: <Result>(work: (messages: Messages) => Promise<Result>): Promise<Result> =>
    runInTransaction(sharedExecutor, (db) => work(bindOperations(db))),
};
