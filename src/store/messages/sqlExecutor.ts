import type { DatabaseConnection, TransactionalDatabase } from '@/platform/database';
import { createTaskQueue } from '@/platform/queue';
import { getDatabase } from '../db/connection';

/** Runs SQL statements as part of a running transaction. */
export type RunningTransaction = DatabaseConnection & { readonly kind: 'transaction' };

/** Runs SQL statements, either directly in the database or as part of a running transaction. */
export type DatabaseOrTransaction =
  (Omit<TransactionalDatabase, 'close'> & { readonly kind: 'database' }) | RunningTransaction;

/** Runs each statement in the current database. Opens the database if necessary. */
export const databaseOpenedOnDemand: DatabaseOrTransaction = {
  kind: 'database',
  execute: async (script) => (await getDatabase()).execute(script),
  run: async (text, params) => (await getDatabase()).run(text, params),
  first: async (text, params) => (await getDatabase()).first(text, params),
  all: async (text, params) => (await getDatabase()).all(text, params),
  transaction: async (work) => (await getDatabase()).transaction(work),
};

/**
 * Runs `work` in a new transaction, or in the one that is already running. `work` must use only its
 * parameter `transaction`, because all other access to the database would wait forever.
 *
 * Inside a running transaction, do not catch errors of this function. Otherwise, the transaction
 * would commit the statements of `work` that had already succeeded.
 */
export function runInTransaction<Result>(
  db: DatabaseOrTransaction,
  work: (transaction: RunningTransaction) => Promise<Result>,
): Promise<Result> {
  if (db.kind === 'transaction') return work(db);
  return db.transaction((connection) => work(createQueuedTransaction(connection)));
}

/**
 * Queues the calls to a connection, because a connection accepts only one call at a time, and some
 * operations start two reads in parallel.
 */
function createQueuedTransaction(connection: DatabaseConnection): RunningTransaction {
  const enqueue = createTaskQueue();
  return {
    kind: 'transaction',
    execute: (script) => enqueue(() => connection.execute(script)),
    run: (text, params) => enqueue(() => connection.run(text, params)),
    first: (text, params) => enqueue(() => connection.first(text, params)),
    all: (text, params) => enqueue(() => connection.all(text, params)),
  };
}
