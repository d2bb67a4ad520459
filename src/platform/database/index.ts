import { openDatabaseFile } from './driver';
import { createQueuedDatabase } from './createQueuedDatabase';
import type { TransactionalDatabase } from './types';

export { DatabaseError, type DatabaseFailure } from './DatabaseError';
export { deleteDatabaseTransactionLogs, deleteDatabase } from './driver';
export { isDiskFull } from './isDiskFull';
export type {
  DatabaseConnection,
  TransactionalDatabase,
  SqlRunResult,
  SqlRow,
  SqlValue,
} from './types';

/**
 * Opens a database file, and creates it if necessary. Calls `onFailure` whenever a statement or
 * transaction fails.
 */
export const openDatabase = async (
  name: string,
  onFailure?: (error: unknown) => void,
): Promise<TransactionalDatabase> => createQueuedDatabase(await openDatabaseFile(name), onFailure);
