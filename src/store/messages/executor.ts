import type { Connection, Database } from '@/platform/database';
import { createQueue } from '@/platform/queue';
import { getDatabase } from '../db/connection';

/**
 * Runs SQL statements. This is either the database or a running transaction, which has no
 * `transaction` of its own.
 */
export type SqlExecutor = Connection & Partial<Pick<Database, 'transaction'>>;

/** Runs each statement in the database that is open at that time, and opens it if necessary. */
export const sharedExecutor: SqlExecutor = {
  execute: async (script) => (await getDatabase()).execute(script),
  run: async (text, params) => (await getDatabase()).run(text, params),
  first: async (text, params) => (await getDatabase()).first(text, params),
  all: async (text, params) => (await getDatabase()).all(text, params),
  transaction: async (work) => (await getDatabase()).transaction(work),
};

/** Runs the work in a new transaction, or as part of the transaction that is already running. */
export function inTransaction<Result>(
  db: SqlExecutor,
  work: (db: SqlExecutor) => Promise<Result>,
): Promise<Result> {
  if (!db.transaction) return work(db);
  return db.transaction((connection) => work(queueCalls(connection)));
}

/**
 * Queues the calls to a connection, which takes only one call at a time. Some operations read two
 * things in parallel.
 */
function queueCalls(connection: Connection): Connection {
  const enqueue = createQueue();
  return {
    execute: (script) => enqueue(() => connection.execute(script)),
    run: (text, params) => enqueue(() => connection.run(text, params)),
    first: (text, params) => enqueue(() => connection.first(text, params)),
    all: (text, params) => enqueue(() => connection.all(text, params)),
  };
}
