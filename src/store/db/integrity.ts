import { logger } from '@/core/diagnostics';
import { DatabaseError, type Database } from '@/platform/database';

/**
 * Both checks read every page of the file. Only the full check compares the indexes with their
 * tables, which takes thirty times as long.
 */
type IntegrityCheck = 'quick_check' | 'integrity_check';

/**
 * Rejects with the failure "damaged" if SQLite finds the file damaged. Rebuilds damaged indexes
 * first. Rejects with other failures if the check itself fails, for example because the file is busy.
 */
export async function assertIntegrity(database: Database, check: IntegrityCheck): Promise<void> {
  let detail = await findDamage(database, check);
  if (detail === 'ok') return;
  logger.error(`[DB] ${check} failed:`, detail);
  const hasNewIndexes = await rebuildIndexes(database);
  if (hasNewIndexes) detail = await findDamage(database, 'integrity_check');
  if (detail !== 'ok') {
    throw new DatabaseError(`Database integrity check failed: ${detail}`, 'damaged');
  }
}

/** Resolves to "ok" or to SQLite's description of the damage. */
async function findDamage(database: Database, check: IntegrityCheck): Promise<string> {
  try {
    const row = await database.first<Record<IntegrityCheck, string>>(`PRAGMA ${check};`);
    if (!row) throw new DatabaseError('The integrity check has no result', 'other');
    return row[check];
  } catch (error) {
    logger.error(`[DB] ${check} error:`, error);
    const databaseError = DatabaseError.from(error);
    if (databaseError.failure !== 'damaged') throw databaseError;
    return databaseError.message;
  }
}

/** Resolves to whether it worked. Indexes only repeat data of their tables, so no message is lost. */
const rebuildIndexes = (database: Database): Promise<boolean> =>
  database.execute('REINDEX;').then(
    () => true,
    () => false,
  );
