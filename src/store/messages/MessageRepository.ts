import * as changes from './changes';
import { getChatDateTargets } from './chatDays';
import { addCompleteRange, getCompleteRanges } from './completeRanges';
import { runInTransaction, sharedExecutor, type SqlExecutor } from './executor';
import * as inserts from './insert';
import * as pages from './pages';
import * as reads from './reads';
import * as searches from './searches';
import * as syncMeta from './syncMeta';

/**
 * The operations of the repository. Their first parameter is the SQL executor, which is either the
 * database or a running transaction.
 */
const operationsWithExecutor = {
  insert: inserts.insert,
  insertBatch: inserts.insertBatch,

  getById: reads.getById,
  getByIds: reads.getByIds,
  getAllMessages: reads.getAllMessages,
  getCount: reads.getCount,
  getLatest: reads.getLatest,
  getLatestByRole: reads.getLatestByRole,
  getOldest: reads.getOldest,
  getPendingMessages: reads.getPendingMessages,
  getFailedMessages: reads.getFailedMessages,
  getPendingCount: reads.getPendingCount,
  getAllChatIds: reads.getAllChatIds,
  getChatList: reads.getChatList,

  getMessages: pages.getMessages,
  getMessageWindow: pages.getMessageWindow,
  getChatDateTargets,

  getVisibleTransferMessages: searches.getVisibleTransferMessages,
  getGiftMessages: searches.getGiftMessages,
  getMemberMessages: searches.getMemberMessages,
  searchMessages: searches.searchMessages,
  getBrokenQuoteMessages: searches.getBrokenQuoteMessages,

  updateSyncStatus: changes.updateSyncStatus,
  batchUpdateSyncStatus: changes.batchUpdateSyncStatus,
  updateContent: changes.updateContent,
  update: changes.update,
  deleteByIds: changes.deleteByIds,
  getDeletedIds: changes.getDeletedIds,
  deleteAllByChatId: changes.deleteAllByChatId,
  deleteOlderThan: changes.deleteOlderThan,
  deleteAfter: changes.deleteAfter,
  /** Deletes a message for good, like `deleteByIds`. */
  delete: (db: SqlExecutor, messageId: string) => changes.deleteByIds(db, [messageId]),

  getSyncMeta: syncMeta.getSyncMeta,
  updateSyncMeta: syncMeta.updateSyncMeta,
  markMigrated: syncMeta.markMigrated,
  needsMigration: syncMeta.needsMigration,

  getCompleteRanges,
  addCompleteRange,
} satisfies Record<string, (db: SqlExecutor, ...params: never[]) => unknown>;

type OperationsWithExecutor = typeof operationsWithExecutor;

/**
 * The operations of the repository as callers use them: `bindOperations` has already set their
 * first parameter.
 */
export type Messages = {
  [Name in keyof OperationsWithExecutor]: OperationsWithExecutor[Name] extends (
    db: SqlExecutor,
    ...params: infer Params
  ) => infer Result
    ? (...params: Params) => Result
    : never;
};

/** The casts are necessary because `Object.entries` loses the type of each operation. */
const bindOperations = (db: SqlExecutor): Messages =>
  Object.fromEntries(
    Object.entries(operationsWithExecutor).map(([name, operation]) => [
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
   * the operations of its parameter `messages`, because other operations would wait forever for the
   * end of the transaction. Do not wait for the network in the callback.
   */
  inTransaction: <Result>(work: (messages: Messages) => Promise<Result>): Promise<Result> =>
    runInTransaction(sharedExecutor, (db) => work(bindOperations(db))),
};
