import { logger, reportError } from '@/core/diagnostics';
import type { TransactionalDatabase } from '@/platform/database';
import { durableStore } from '@/platform/durable-storage';

/*
 * Records the owner of the message database, which is the user whose messages it contains. After a
 * crash, the key-value store may contain the previous user's id or no id. So the owner is stored
 * separately, both in the durable store and in the database.
 *
 * Failures to read or store the owner are reported, but do not reject: the database also works
 * without an owner.
 */

const DATABASE_OWNER_KEY = 'messages_owner';

const reportFailure = (operation: string, error: unknown): void =>
  reportError(error, { module: 'database', operation });

/**
 * Resolves to the recorded owner of the message database. Resolves to null if there is no record,
 * or if it cannot be read. In both cases, `restoreOwnerIdFromDatabase` may still find the owner.
 */
export async function readDatabaseOwnerId(): Promise<string | null> {
  try {
    return (await durableStore.get(DATABASE_OWNER_KEY)) ?? null;
  } catch (error) {
    reportFailure('readOwner', error);
    return null;
  }
}

export async function storeDatabaseOwnerId(userId: string): Promise<void> {
  try {
    await durableStore.set(DATABASE_OWNER_KEY, userId);
  } catch (error) {
    reportFailure('writeOwner', error);
  }
}

/**
 * Deletes the owner's id from the durable store, and resolves to whether that succeeded. Call this
 * only after the database file, which contains a copy of the id, was deleted. Otherwise, the next
 * user could become the owner of the old messages, and see them.
 */
export async function clearDatabaseOwnerId(): Promise<boolean> {
  try {
    await durableStore.remove(DATABASE_OWNER_KEY);
    return true;
  } catch (error) {
    reportFailure('forgetOwner', error);
    return false;
  }
}

/**
 * Stores the owner's user id in the message database itself, unless the database already has an
 * owner. `restoreOwnerIdFromDatabase` reads this copy if the durable store has lost the id.
 */
export async function storeOwnerIdInDatabase(
  database: TransactionalDatabase,
  userId: string,
): Promise<void> {
  try {
    await database.execute('CREATE TABLE IF NOT EXISTS owner (id text NOT NULL)');
    const statement = 'INSERT INTO owner SELECT ? WHERE NOT EXISTS (SELECT 1 FROM owner)';
    await database.run(statement, [userId]);
  } catch (error) {
    // This failure is harmless, because the app tries again at the next start.
    logger.warning('[DB] Failed to store the owner in the database:', error);
  }
}

/**
 * Restores the id of the database's owner from the copy in the database, after the durable store
 * has lost the id. Resolves to null if the database has no copy.
 */
export async function restoreOwnerIdFromDatabase(
  database: TransactionalDatabase,
): Promise<string | null> {
  const table = await database.first("SELECT 1 FROM sqlite_master WHERE name = 'owner'");
  const owner = table ? await database.first<{ id: string }>('SELECT id FROM owner') : null;
  if (!owner) return null;
  await storeDatabaseOwnerId(owner.id);
  return owner.id;
}
