import { logger, reportError } from '@/core/diagnostics';
import { throwIfAborted } from '@/core/events';
import { getUserId } from '@/core/profile';
import type { DatabaseError, TransactionalDatabase } from '@/platform/database';
import { resetMigrationFlag } from '../migration/legacyCopyState';
import { getDatabase } from './connection';
import { readDatabaseOwnerId, storeDatabaseOwnerId } from './databaseOwner';
import { isDatabaseCorruptionError } from './integrity';
import { resetDatabase_INTERNAL } from './resetDatabase';

/**
 * Opens the signed-in user's database. Replaces the file if it is damaged or belongs to another
 * user, for example after an interrupted sign-out. Rejects if `signal` is aborted.
 */
export async function connectToUserDatabase(signal: AbortSignal): Promise<TransactionalDatabase> {
  const database = await connectOrReplaceDamagedFile(signal);
  const ownerId = await readDatabaseOwnerId(database);
  throwIfAborted(signal);
  const userId = getUserId();
  if (!userId || ownerId === userId) return database;

  // A database without an owner is new, or comes from an app version that did not record the owner.
  // Its messages then belong to the signed-in user, because each sign-out deletes the database.
  if (ownerId) {
    const isReplaced = await replaceWithEmptyDatabase(ownerId);
    // The signed-in user must not see the old messages.
    if (!isReplaced) throw new Error("Another user's messages are still there");
  }
  throwIfAborted(signal);
  await storeDatabaseOwnerId(userId);
  // Do not return `database`, because replacing another user's file closes that connection.
  return getDatabase();
}

async function connectOrReplaceDamagedFile(signal: AbortSignal): Promise<TransactionalDatabase> {
  try {
    return await getDatabase();
  } catch (error) {
    if (!isDatabaseCorruptionError(error) || signal.aborted) throw error;
    await replaceDamagedDatabase(error);
    return getDatabase();
  }
}

/**
 * Replaces a damaged database with an empty one, but saves the unsent messages. Never rejects: if
 * the damaged file cannot be deleted, the app tries to open it again, because it may still work.
 */
export async function replaceDamagedDatabase({ message }: DatabaseError): Promise<void> {
  logger.error('[DB] Database integrity check failed, resetting database');
  // The report has the same title for all kinds of damage, so that they are counted together.
  reportError(new Error('SQLite integrity_check failed'), {
    module: 'useDatabaseInit',
    operation: 'integrityCheck',
    detail: message,
  });
  try {
    await replaceWithEmptyDatabase(getUserId());
  } catch (error) {
    logger.error('[DB] Failed to open a new database:', error);
  }
}

/**
 * Replaces the database with an empty one. Saves the unsent messages until their user signs in
 * again: the owner of the database, or `fallbackOwnerId` if the owner is unknown. Resolves to false
 * if the old messages or the stored id of their owner still exist.
 */
function replaceWithEmptyDatabase(fallbackOwnerId: string | undefined): Promise<boolean> {
  // Let the app copy the chats of earlier app versions into the new database. Do this before the
  // deletion, because the app could close right afterwards. If the deletion fails, the app skips
  // chats that are already in the database.
  resetMigrationFlag();
  return resetDatabase_INTERNAL({ userId: fallbackOwnerId });
}
