import { logger, reportError } from '@/core/diagnostics';
import type { TransactionalDatabase } from '@/platform/database';
import { durableStore } from '@/platform/durable-storage';

/*
 * The owner of the message database is the user whose messages it contains. After a crash, the
 * key-value store may contain the previous user's id or no id, so the owner's id is stored
 * separately: in the durable store, with a copy in the database itself.
 */

const DATABASE_OWNER_KEY = 'messages_owner';

const reportFailure = (operation: string, error: unknown): void =>
  reportError(error, { module: 'database', operation });

/**
 * Reads the id of the database's owner from the durable store or, if the id is missing there, from
 * the copy in `database`. Resolves to null if neither has an id. Rejects if reading the copy fails,
 * because the messages could then belong to any user.
 */
export async function readDatabaseOwnerId(
  database: TransactionalDatabase | null,
): Promise<string | null> {
  const storedId = await readOwnerIdInDurableStore();
  if (storedId || !database) return storedId;
  const table = await database.first("SELECT 1 FROM sqlite_master WHERE name = 'owner'");
  const copy = table ? await database.first<{ id: string }>('SELECT id FROM owner') : null;
  if (!copy) return null;
  await storeDatabaseOwnerId(copy.id);
  return copy.id;
}

/**
 * Resolves to null if the durable store cannot be read. The caller then reads the id from the
 * database.
 */
async function readOwnerIdInDurableStore(): Promise<string | null> {
  try {
    return (await durableStore.get(DATABASE_OWNER_KEY)) ?? null;
  } catch (error) {
    reportFailure('readOwner', error);
    return null;
  }
}

/** Stores the owner's id in the durable store. Never rejects: failures are reported. */
export async function storeDatabaseOwnerId(userId: string): Promise<void> {
  try {
    await durableStore.set(DATABASE_OWNER_KEY, userId);
  } catch (error) {
    reportFailure('writeOwner', error);
  }
}

/**
 * Stores the copy of the owner's id in the database, unless the database already has one. Never
 * rejects: after a failure, the next start of the app tries again.
 */
export async function copyOwnerIdIntoDatabase(
  database: TransactionalDatabase,
  userId: string,
): Promise<void> {
  try {
    await database.execute('CREATE TABLE IF NOT EXISTS owner (id text NOT NULL)');
    const statement = 'INSERT INTO owner SELECT ? WHERE NOT EXISTS (SELECT 1 FROM owner)';
    await database.run(statement, [userId]);
  } catch (error) {
    logger.warning('[DB] Failed to store the owner in the database:', error);
  }
}

/**
 * Call this only after the database has been deleted. Otherwise, the next user could see the old
 * messages. Resolves to false if the id could not be deleted.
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
