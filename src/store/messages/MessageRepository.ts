import * as changes from './changes';
import * as chatDays from './chatDays';
import * as deletions from './deletions';
import * as downloadedHistory from './downloadedHistory';
import * as inserts from './insert';
import * as pages from './pages';
import * as reads from './reads';
import * as searches from './searches';
import {
  databaseOpenedOnDemand,
  runInNewTransaction,
  type DatabaseOrTransaction,
} from './sqlExecutor';
import * as syncMeta from './syncMeta';

/** All database operations. The first parameter of each function is a `DatabaseOrTransaction`. */
const operations = {
  ...changes,
  ...chatDays,
  ...deletions,
  ...downloadedHistory,
  ...inserts,
  ...pages,
  ...reads,
  ...searches,
  ...syncMeta,
  delete: (db: DatabaseOrTransaction, messageId: string) => deletions.deleteByIds(db, [messageId]),
};

type WithoutDatabase<Operation> = Operation extends (
  db: DatabaseOrTransaction,
  ...params: infer Params
) => infer Result
  ? (...params: Params) => Result
  : never;

/** The functions in `operations`, without their parameter `db`. */
export type MessageOperations = {
  [Name in keyof typeof operations]: WithoutDatabase<(typeof operations)[Name]>;
};

function bindOperations(db: DatabaseOrTransaction): MessageOperations {
  const entries = Object.entries<(db: DatabaseOrTransaction, ...params: never[]) => unknown>(
    operations,
  ).map(([name, operation]) => [name, operation.bind(null, db)]);
  // The cast is needed because `Object.fromEntries` does not keep the types of single fields.
  return Object.fromEntries(entries) as MessageOperations;
}

/**
 * Reads and writes stored messages and the sync records of chats. Use this object for all access to
 * these tables. Messages are sorted by time, then by id.
 */
export const MessageRepository = {
  ...bindOperations(databaseOpenedOnDemand),
  /**
   * Runs `work` as one transaction, which blocks all other access, so do not wait for the network
   * in `work`. Use only the parameter `messages` of `work`: the operations of `MessageRepository`
   * would wait forever. Lint reports direct calls of them.
   */
  inTransaction: <Result>(
    work: (messages: MessageOperations) => Promise<Result>,
  ): Promise<Result> => runInNewTransaction((transaction) => work(bindOperations(transaction))),
};
