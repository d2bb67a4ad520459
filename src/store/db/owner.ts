import { logger, reportError } from '@/core/diagnostics';
import type { Database } from '@/platform/database';
import { durableStore } from '@/platform/durable-storage';

/*
 * Whose messages the database holds. After a crash the key-value store may still name the user
 * before, or none at all.
 */

const KEY = 'messages_owner';

/** Without an answer the user who is signed in counts as the owner. */
export const readOwner = (): Promise<string | null> =>
  durableStore.get(KEY).catch((error: unknown) => {
    reportError(error, { module: 'database', operation: 'readOwner' });
    return null;
  });

export const writeOwner = (userId: string): Promise<void> =>
  durableStore.set(KEY, userId).catch((error: unknown) => {
    reportError(error, { module: 'database', operation: 'writeOwner' });
  });

/** For a database that is empty. */
export const forgetOwner = (): Promise<void> =>
  durableStore.remove(KEY).catch((error: unknown) => {
    reportError(error, { module: 'database', operation: 'forgetOwner' });
  });

/** In the database itself, for a phone that loses its key-value store with a damaged page. */
export async function nameOwner(database: Database, userId: string): Promise<void> {
  try {
    await database.execute('CREATE TABLE IF NOT EXISTS owner (id text NOT NULL)');
    const name = 'INSERT INTO owner SELECT ? WHERE NOT EXISTS (SELECT 1 FROM owner)';
    await database.run(name, [userId]);
  } catch (error) {
    // The next start tries again.
    logger.warning('[DB] The database does not name its owner:', error);
  }
}

/** Whom the database itself names. Who asks for the owner hears that from now on. */
export async function recallOwner(database: Database): Promise<string | null> {
  const table = await database.first("SELECT 1 FROM sqlite_master WHERE name = 'owner'");
  const owner = table && (await database.first<{ id: string }>('SELECT id FROM owner'));
  if (!owner) return null;
  await writeOwner(owner.id);
  return owner.id;
}
