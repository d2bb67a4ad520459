import { logger, reportError } from '@/core/diagnostics';
import { throwIfAborted } from '@/core/events';
import { getUserId } from '@/core/profile';
import type { TransactionalDatabase } from '@/platform/database';
import { storeUnsentMessagesInDatabase } from '../sync/storeUnsentMessagesInDatabase';
import { DatabaseInOtherTabError } from './chatDatabaseLock';
import { markDatabaseInitialized } from './connection';
import { copyOwnerIdIntoDatabase } from './databaseOwner';
import { DEBUG_DB_LOGS } from './debugLogs';
import { migrateSchema, NewerSchemaError } from './migrateSchema';
import { connectToUserDatabase } from './userDatabase';

const RETRY_DELAY_MS = 1000;

/**
 * Opens the signed-in user's message database, updates its schema, and adds the unsent messages.
 * Makes up to `maxAttempts` attempts. Rejects with the last error, or if `signal` is aborted.
 */
export async function initializeUserDatabase(
  signal: AbortSignal,
  maxAttempts: number,
): Promise<TransactionalDatabase> {
  for (let attempt = 1; ; attempt += 1) {
    try {
      return await initializeOnce(signal);
    } catch (error) {
      // Do not try again after a sign-out, or if another browser tab uses the chats.
      if (signal.aborted || error instanceof DatabaseInOtherTabError) throw error;
      logger.warning(
        `[DB] Database initialization failed (attempt ${attempt}/${maxAttempts}):`,
        error,
      );
      // Another attempt cannot help if a newer version of the app has changed the schema.
      if (error instanceof NewerSchemaError) throw error;
      if (attempt === maxAttempts) {
        reportError(error, {
          module: 'useDatabaseInit',
          operation: 'initDatabase',
          retryCount: maxAttempts,
        });
        logger.error('[DB] Max retry count reached, giving up');
        throw error;
      }
    }
    await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
    throwIfAborted(signal);
  }
}

async function initializeOnce(signal: AbortSignal): Promise<TransactionalDatabase> {
  const database = await connectToUserDatabase(signal);
  await migrateSchema(database);
  throwIfAborted(signal);
  // Chats read the database as soon as it is marked as initialized, so first add the messages that
  // are still outside of the database.
  await storeUnsentMessagesInDatabase();
  throwIfAborted(signal);
  markDatabaseInitialized();
  const userId = getUserId();
  if (userId) void copyOwnerIdIntoDatabase(database, userId);
  if (DEBUG_DB_LOGS) logger.log('[DB] Database ready');
  return database;
}
