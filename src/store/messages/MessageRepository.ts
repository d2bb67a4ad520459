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
import { inTransaction, sharedExecutor, type SqlExecutor } from './executor';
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

const operations = {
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

type Operations = typeof operations;

/** The operations without their first parameter, the SQL executor. */
export type Messages = {
  [Name in keyof Operations]: Operations[Name] extends (
    db: SqlExecutor,
    ...params: infer Params
  ) => infer Result
    ? (...params: Params) => Result
    : never;
};

const bind = (db: SqlExecutor): Messages =>
  Object.fromEntries(
    Object.entries(operations).map(([name, operation]) => [
      name,
      (operation as (db: SqlExecutor, ...params: unknown[]) => unknown).bind(null, db),
    ]),
  ) as Messages;

/**
 * Reads and writes stored messages and the sync records of chats. All access to these tables goes
 * through this object. Messages are sorted by time, then by id. Clearing a chat hides all messages
 * up to that time.
 */
export const MessageRepository = {
  ...bind(sharedExecutor),
  /**
   * Runs the work as one transaction, which blocks all other access. The work must only use the
   * operations that it receives, otherwise it waits for itself. It must not wait for the network.
   */
  inTransaction: <Result>(work: (messages: Messages) => Promise<Result>): Promise<Result> =>
    inTransaction(sharedExecutor, (db) => work(bind(db))),
};
