import { logger, reportError } from '@/core/diagnostics';
import type { TransactionalDatabase } from '@/platform/database';
import { durableStore } from '@/platform/durable-storage';

/*
 * Records the owner of the message database, which is the user whose messages it contains. After a
 * crash, the key-value store may contain the previous user's id or no id. So the owner is stored
 * separately, both in the durable store and in the database.
 *
 * A failure to store the owner is reported, but does not reject: the database also works without
 * an owner.
 */

const DATABASE_OWNER_KEY = 'messages_owner';

const createFailureReporter = (operation: string) => (error: unknown) =>
  reportError(error, { module: 'database', operation });

/**
 * Resolves to the id of the user who owns the message database, or to null if the owner is unknown.
 */
export async function readDatabaseOwnerId(): Promise<string | null> {
  const owner = await durableStore
    .get(DATABASE_OWNER_KEY)
    .catch(createFailureReporter('readOwner'));
  return owner ?? null;
}

export const storeDatabaseOwnerId = (userId: string): Promise<void> =>
  durableStore.set(DATABASE_OWNER_KEY, userId).catch(createFailureReporter('writeOwner'));

/**
 * Deletes the record of who owns the messages in the database. Call this only when the database is
 * empty. Otherwise, the next user could become the owner of the old messages, and see them.
 */
export const clearDatabaseOwnerId = (): Promise<void> =>
  durableStore.remove(DATABASE_OWNER_KEY).catch(createFailureReporter('forgetOwner'));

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
