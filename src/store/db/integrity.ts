import { logger } from '@/core/diagnostics';
import {
  DatabaseError,
  type DatabaseFailure,
  type TransactionalDatabase,
} from '@/platform/database';

export const isDatabaseCorruptionError = (error: unknown): error is DatabaseError =>
  error instanceof DatabaseError && error.failure === 'damaged';

const TEMPORARY_FAILURES: DatabaseFailure[] = ['busy', 'io', 'full', 'closed'];

/**
 * The two integrity checks of SQLite. Both read the whole file. Only "integrity_check" also
 * compares the indexes with their tables, which takes thirty times as long.
 */
type IntegrityCheck = 'quick_check' | 'integrity_check';

type IntegrityCheckResult = { kind: 'intact' } | { kind: 'damaged'; description: string };

/**
 * Checks the file. If the file is damaged, rebuilds the indexes, because often only an index is
 * damaged. Rejects with the failure "damaged" if this does not help, and with another failure if
 * the check or the repair cannot run.
 */
export async function checkDatabaseIntegrity(
  database: TransactionalDatabase,
  check: IntegrityCheck,
): Promise<void> {
  const firstResult = await runIntegrityCheck(database, check);
  if (firstResult.kind === 'intact') return;
  logger.error(`[DB] ${check} failed:`, firstResult.description);

  const areIndexesRebuilt = await rebuildIndexes(database);
  const result = areIndexesRebuilt
    ? await runIntegrityCheck(database, 'integrity_check')
    : firstResult;
  if (result.kind === 'damaged') {
    throw new DatabaseError(`Database integrity check failed: ${result.description}`, 'damaged');
  }
}

/**
 * Runs one of SQLite's integrity checks. Rejects if the check itself fails, for example because the
 * file is busy.
 */
async function runIntegrityCheck(
  database: TransactionalDatabase,
  check: IntegrityCheck,
): Promise<IntegrityCheckResult> {
  try {
    const row = await database.first<Record<IntegrityCheck, string>>(`PRAGMA ${check};`);
    if (!row) throw new DatabaseError('The integrity check has no result', 'other');
    const description = row[check];
    return description === 'ok' ? { kind: 'intact' } : { kind: 'damaged', description };
  } catch (error) {
    logger.error(`[DB] ${check} error:`, error);
    const databaseError = DatabaseError.from(error);
    if (databaseError.failure !== 'damaged') throw databaseError;
    return { kind: 'damaged', description: databaseError.message };
  }
}

/**
 * Rebuilds the indexes, which loses no messages. Rejects on temporary failures, such as a full
 * disk, so that callers keep the file. Resolves to false on all other failures. Callers then save
 * the messages that the server does not have, and replace the file.
 */
async function rebuildIndexes(database: TransactionalDatabase): Promise<boolean> {
  try {
    await database.execute('REINDEX;');
    return true;
  } catch (error) {
    logger.error('[DB] Failed to rebuild the indexes:', error);
    const databaseError = DatabaseError.from(error);
    if (TEMPORARY_FAILURES.includes(databaseError.failure)) throw databaseError;
    return false;
  }
}
