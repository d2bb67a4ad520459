import { openDatabaseFile } from './driver';
import { createQueuedDatabase } from './createQueuedDatabase';
import type { Database } from './types';

export { DatabaseError, type DatabaseFailure } from './DatabaseError';
export { deleteDatabaseTransactionLogs, deleteDatabase } from './driver';
export { isDiskFull } from './isDiskFull';
export type { DatabaseConnection, Database, SqlRunResult, SqlRow, SqlValue } from './types';

/**
 * Opens a database file, and creates it if necessary. Calls `onFailure` whenever a statement or
 * transaction fails.
 */
export const openDatabase = async (
  name: string,
  onFailure?: (error: unknown) => void,
): Promise<Database> => createQueuedDatabase(await openDatabaseFile(name), onFailure);
