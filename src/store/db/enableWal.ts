import { logger, reportError } from '@/core/diagnostics';
import type { TransactionalDatabase } from '@/platform/database';

const WAL_SETTINGS = [
  'PRAGMA journal_mode = WAL;',
  'PRAGMA synchronous = NORMAL;',
  'PRAGMA wal_autocheckpoint = 1000;',
  'PRAGMA busy_timeout = 5000;',
];

/**
 * Enables write-ahead logging, which makes the many small writes of a chat faster. Never rejects,
 * because the database also works without it.
 */
export async function enableWal(database: TransactionalDatabase): Promise<void> {
  try {
    for (const setting of WAL_SETTINGS) await database.execute(setting);
    const row = await database.first<{ journal_mode: string }>('PRAGMA journal_mode;');
    const mode = row?.journal_mode;
    if (mode?.toLowerCase() !== 'wal') {
      logger.warning('[DB] WAL mode not enabled, current mode:', mode);
    }
  } catch (error) {
    logger.error('[DB] Failed to enable WAL mode:', error);
    reportError(error, { module: 'database', operation: 'enableWAL', severity: 'warning' });
  }
}
