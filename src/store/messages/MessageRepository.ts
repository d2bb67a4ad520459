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
import { atomically, openSource, type Source } from './source';
import { addCompleteStretch, getCompleteStretches } from './stretches';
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
  getCompleteStretches,
  addCompleteStretch,
};

type Operations = typeof operations;

/** The operations without the place where they send their statements. */
export type Messages = {
  [Name in keyof Operations]: Operations[Name] extends (
    source: Source,
    ...rest: infer Rest
  ) => infer Result
    ? (...rest: Rest) => Result
    : never;
};

const bind = (source: Source): Messages =>
  Object.fromEntries(
    Object.entries(operations).map(([name, operation]) => [
      name,
      (operation as (source: Source, ...rest: unknown[]) => unknown).bind(null, source),
    ]),
  ) as Messages;

/**
 * The one way to read and write the stored messages and the chats' sync records. Messages are
 * ordered by their time and then by their id. A clear of a chat hides what was created up to it.
 */
export const MessageRepository = {
  ...bind(openSource),
  /**
   * Runs the work as one transaction. Everything else waits meanwhile, so the work uses only the
   * operations that it is given, and never waits for the network.
   */
  inTransaction: <Result>(work: (messages: Messages) => Promise<Result>): Promise<Result> =>
    atomically(openSource, (source) => work(bind(source))),
};
