import { createTaskQueue } from '../queue';
import { DatabaseError } from './DatabaseError';
import type {
  ClosableDatabaseConnection,
  DatabaseConnection,
  TransactionalDatabase,
} from './types';

/**
 * Queues the calls to a driver, so that only one statement or transaction runs at a time. Passes the
 * error of each failed call to `onFailure`, except for calls after `close`.
 */
export function createQueuedDatabase(
  driver: ClosableDatabaseConnection,
  onFailure?: (error: unknown) => void,
): TransactionalDatabase {
  const queue = createTaskQueue();
  let isClosed = false;

  const enqueue = <Result>(work: () => Promise<Result>): Promise<Result> => {
    if (isClosed) return Promise.reject(new DatabaseError('The database is closed', 'closed'));
    const result = queue(work);
    result.catch((error: unknown) => onFailure?.(error));
    return result;
  };

  return {
    execute: (script) => enqueue(() => driver.execute(script)),
    run: (sql, params) => enqueue(() => driver.run(sql, params)),
    first: (sql, params) => enqueue(() => driver.first(sql, params)),
    all: (sql, params) => enqueue(() => driver.all(sql, params)),
    transaction: (work) => enqueue(() => runTransaction(driver, work)),
    close: () => {
      const closing = enqueue(() => driver.close());
      isClosed = true;
      return closing;
    },
  };
}

/**
 * `work` must use only the `connection` that it receives, because all other calls wait for the end
 * of the transaction.
 */
async function runTransaction<Result>(
  connection: DatabaseConnection,
  work: (connection: DatabaseConnection) => Promise<Result>,
): Promise<Result> {
  await connection.execute('BEGIN TRANSACTION;');
  try {
    const result = await work(connection);
    await connection.execute('COMMIT;');
    return result;
  } catch (error) {
    // Ignore a failed rollback: SQLite may have rolled back already, for example because the disk
    // is full. The original error is thrown in any case.
    await connection.execute('ROLLBACK;').catch(() => undefined);
    throw error;
  }
}
