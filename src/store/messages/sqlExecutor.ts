import type { DatabaseConnection, TransactionalDatabase } from '@/platform/database';
import { createTaskQueue } from '@/platform/queue';
import { getDatabase } from '../db/connection';

/**
 * Runs SQL statements, either directly in the database or within a running transaction. Inside a
 * transaction, the method `transaction` is missing.
 */
export type DatabaseOrTransaction = DatabaseConnection &
  Partial<Pick<TransactionalDatabase, 'transaction'>>;

/** Runs each statement in the current database. Opens the database if necessary. */
export const databaseOpenedOnDemand: DatabaseOrTransaction = {
  execute: async (script) => (await getDatabase()).execute(script),
  run: async (text, params) => (await getDatabase()).run(text, params),
  first: async (text, params) => (await getDatabase()).first(text, params),
  all: async (text, params) => (await getDatabase()).all(text, params),
  transaction: async (work) => (await getDatabase()).transaction(work),
};

/** Runs the work in a new transaction, or as part of the transaction that is already running. */
export function runInTransaction<Result>(
  db: DatabaseOrTransaction,
  work: (db: DatabaseOrTransaction) => Promise<Result>,
): Promise<Result> {
  if (!db.transaction) return work(db);
  return db.transaction((connection) => work(wrapConnectionWithStatementQueue(connection)));
}

/**
 * Queues the calls to a connection, because a connection accepts only one call at a time, and some
 * operations start two reads in parallel.
 */
function wrapConnectionWithStatementQueue(connection: DatabaseConnection): DatabaseConnection {
  const enqueue = createTaskQueue();
  return {
    execute: (script) => enqueue(() => connection.execute(script)),
    run: (text, params) => enqueue(() => connection.run(text, params)),
    first: (text, params) => enqueue(() => connection.first(text, params)),
    all: (text, params) => enqueue(() => connection.all(text, params)),
  };
}
