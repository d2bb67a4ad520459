import { logger } from '@/core/diagnostics';
import { DatabaseError, type Database } from '@/platform/database';

/** Fails as "damaged" when SQLite finds the file damaged, after trying to mend its indexes. */
export async function assertIntegrity(database: Database): Promise<void> {
  let detail = await checkDatabaseIntegrity(database);
  if (detail === 'ok') return;
  logger.error('[DB] integrity_check failed:', detail);
  if (await remakeIndexes(database)) detail = await checkDatabaseIntegrity(database);
  if (detail !== 'ok') {
    throw new DatabaseError(`Database integrity check failed: ${detail}`, 'damaged');
  }
}

/**
 * SQLite's first word on the file: "ok", or what is wrong with it. A busy file or a failing disk
 * says nothing about the file, and fails the check.
 */
async function checkDatabaseIntegrity(database: Database): Promise<string> {
  try {
    const row = await database.first<{ integrity_check: string }>('PRAGMA integrity_check;');
    if (!row) throw new DatabaseError('SQLite gave no answer on the file', 'other');
    return row.integrity_check;
  } catch (error) {
    logger.error('[DB] integrity_check error:', error);
    const failure = DatabaseError.from(error);
    if (failure.failure !== 'damaged') throw failure;
    return failure.message;
  }
}

/** An index holds nothing that its table does not, so a damaged one costs no message. */
const remakeIndexes = (database: Database): Promise<boolean> =>
  database.execute('REINDEX;').then(
    () => true,
    () => false,
  );
