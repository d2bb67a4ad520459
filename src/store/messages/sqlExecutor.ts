import type { DatabaseConnection } from '@/platform/database';
import { createTaskQueue } from '@/platform/queue';
import { getDatabase } from '../db/connection';
import type { SqlWithParams } from '../db/sql';

interface SqlExecutor {
  run(statement: SqlWithParams): Promise<void>;
  first<Row extends object>(query: SqlWithParams): Promise<Row | null>;
  all<Row extends object>(query: SqlWithParams): Promise<Row[]>;
}

/** Runs SQL statements as part of a running transaction. */
export interface RunningTransaction extends SqlExecutor {
  readonly kind: 'transaction';
}

/** Runs SQL statements, either directly in the database or as part of a running transaction. */
export type DatabaseOrTransaction =
  (SqlExecutor & { readonly kind: 'database' }) | RunningTransaction;

/** Runs each statement in the current database. Opens the database if necessary. */
export const databaseOpenedOnDemand: DatabaseOrTransaction = {
  kind: 'database',
  async run({ text, params }) {
    const database = await getDatabase();
    await database.run(text, params);
  },
  first: async ({ text, params }) => (await getDatabase()).first(text, params),
  all: async ({ text, params }) => (await getDatabase()).all(text, params),
};

/**
 * Runs `work` in the transaction that is already running, or in a new one. Inside a running
 * transaction, do not catch errors of this function. Otherwise, the transaction would commit the
 * statements of `work` that had already succeeded.
 */
export const runInTransaction = <Result>(
  db: DatabaseOrTransaction,
  work: (transaction: RunningTransaction) => Promise<Result>,
): Promise<Result> => (db.kind === 'transaction' ? work(db) : runInNewTransaction(work));

/**
 * Runs `work` as one transaction, which is rolled back if `work` rejects. `work` must use only its
 * parameter `transaction`, because all other access to the database would wait forever.
 */
export async function runInNewTransaction<Result>(
  work: (transaction: RunningTransaction) => Promise<Result>,
): Promise<Result> {
  const database = await getDatabase();
  return database.transaction((connection) => work(createQueuedTransaction(connection)));
}

/**
 * Queues the calls to a connection, because a connection accepts only one call at a time, and some
 * operations start two reads in parallel.
 */
function createQueuedTransaction(connection: DatabaseConnection): RunningTransaction {
  const enqueue = createTaskQueue();
  return {
    kind: 'transaction',
    async run({ text, params }) {
      await enqueue(() => connection.run(text, params));
    },
    first: ({ text, params }) => enqueue(() => connection.first(text, params)),
    all: ({ text, params }) => enqueue(() => connection.all(text, params)),
  };
}
