import * as changes from './changes';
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
import * as freeSpace from './freeSpace';
import * as inserts from './insert';
import * as pages from './pages';
import * as reads from './reads';
import * as searches from './searches';
import * as syncMeta from './syncMeta';

const MESSAGE_REPOSITORY_METHODS = {
  ...inserts,
  ...reads,
  ...pages,
  getChatDateTargets,
  ...searches,
  ...changes,
  ...freeSpace,
  delete: (db: DatabaseOrTransaction, messageId: string): Promise<void> =>
    changes.deleteByIds(db, [messageId]),
  ...syncMeta,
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
 * After a chat was cleared, the table may still contain its old messages. Pages and searches leave
 * out these messages, but most functions of `reads.ts` return them.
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
