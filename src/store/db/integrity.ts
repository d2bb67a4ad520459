import { logger } from '@/core/diagnostics';
import { DatabaseError, type Database } from '@/platform/database';

/**
 * Both read every page of the file. The quick check does not compare the indexes with their
 * tables, which takes thirty times as long.
 */
type IntegrityCheck = 'quick_check' | 'integrity_check';

/** Fails as "damaged" when SQLite finds the file damaged, after trying to mend its indexes. */
export async function assertIntegrity(database: Database, check: IntegrityCheck): Promise<void> {
  let detail = await findDamage(database, check);
  if (detail === 'ok') return;
  logger.error(`[DB] ${check} failed:`, detail);
  if (await remakeIndexes(database)) detail = await findDamage(database, 'integrity_check');
  if (detail !== 'ok') {
    throw new DatabaseError(`Database integrity check failed: ${detail}`, 'damaged');
  }
}

/**
 * SQLite's first word on the file: "ok", or what is wrong with it. A busy file or a failing disk
 * says nothing about the file, and fails the check.
 */
async function findDamage(database: Database, check: IntegrityCheck): Promise<string> {
  try {
    const row = await database.first<Record<IntegrityCheck, string>>(`PRAGMA ${check};`);
    if (!row) throw new DatabaseError('SQLite gave no answer on the file', 'other');
    return row[check];
  } catch (error) {
    logger.error(`[DB] ${check} error:`, error);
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
