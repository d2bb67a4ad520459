import { logger, reportError } from '@/core/diagnostics';
import { getUserId } from '@/core/profile';
import type { DatabaseError, TransactionalDatabase } from '@/platform/database';
import { resetMigrationFlag } from '../migration/keyValueMigration';
import { getDatabase } from './connection';
import {
  readDatabaseOwnerId,
  restoreOwnerIdFromDatabase,
  storeDatabaseOwnerId,
} from './databaseOwner';
import { isDatabaseCorruptionError } from './integrity';
import { resetDatabase_INTERNAL } from './resetDatabase';

/**
 * Opens the database of the signed-in user. If the file is damaged or belongs to another user,
 * replaces it with an empty file.
 *
 * The file can belong to another user if a browser crash has undone the latest sign-in.
 */
export async function connectToUserDatabase(signal: AbortSignal): Promise<TransactionalDatabase> {
  const userId = getUserId();
  const [database, recordedOwner] = await Promise.all([
    getIntactDatabase(signal),
    readDatabaseOwnerId(),
  ]);
  const owner = recordedOwner ?? (await restoreOwnerIdFromDatabase(database));
  if (!userId || owner === userId || signal.aborted) return database;
  if (owner) {
    // If this fails, reject. Otherwise, the signed-in user could see the messages of the old owner,
    // or new messages could be stored as those of the old owner.
    const isReplaced = await replaceWithEmptyDatabase(owner);
    if (!isReplaced) throw new Error("Another user's messages are still there");
  }
  await storeSignedInUserAsDatabaseOwner();
  // The file may have been replaced, so return the current connection.
  return getDatabase();
}

/**
 * Records the signed-in user as the owner of the database. Does nothing if the user has signed out
 * while the database was being opened.
 */
export async function storeSignedInUserAsDatabaseOwner(): Promise<void> {
  const userId = getUserId();
  if (userId) await storeDatabaseOwnerId(userId);
}

/**
 * Opens the database, and replaces the file if SQLite reports damage. Rejects on other failures.
 */
async function getIntactDatabase(signal: AbortSignal): Promise<TransactionalDatabase> {
  try {
    return await getDatabase();
  } catch (error) {
    if (!isDatabaseCorruptionError(error) || signal.aborted) throw error;
    await replaceDamagedDatabase(error);
    return getDatabase();
  }
}

/**
 * Replaces a damaged database with an empty one, but saves the unsent messages. If the damaged file
 * cannot be deleted, keeps it, because it may still work. The error report has the same title for
 * all kinds of damage, and contains the actual error as `detail`.
 */
export async function replaceDamagedDatabase({ message }: DatabaseError): Promise<void> {
  logger.error('[DB] Database integrity check failed, resetting database');
  reportError(new Error('SQLite integrity_check failed'), {
    module: 'useDatabaseInit',
    operation: 'integrityCheck',
    detail: message,
  });
  await replaceWithEmptyDatabase();
}

/**
 * Saves the unsent messages, and then replaces the database file with an empty file. If the
 * database belongs to a user who is no longer signed in, pass that user's id as `previousUserId`.
 * Resolves to false if the old database or the stored id of its owner still exists.
 */
function replaceWithEmptyDatabase(previousUserId?: string): Promise<boolean> {
  // Reset the flag, so that the app copies the chats of earlier app versions into the new file,
  // too. Do this first, because the app could close after the deletion. If the deletion fails, this
  // does no harm: the app skips chats that are already in the file.
  resetMigrationFlag();
  return resetDatabase_INTERNAL({ userId: previousUserId });
}
