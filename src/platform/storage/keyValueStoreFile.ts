import { openDatabaseSync } from 'expo-sqlite';

/** The file in which the library stores the key-value store on phones. */
export const KEY_VALUE_STORE_FILE = 'ExpoSQLiteStorage';

let hasEnabledWriteAheadLog = false;

/**
 * Enables write-ahead logging for the key-value store, which makes each change about four times as
 * fast. Does nothing after the first call. SQLite stores the setting in the file. Never throws.
 *
 * This is synchronous, because it locks the file, and reading the key-value store would fail in the
 * meantime. Call it only after the start of the app, to keep the start short.
 */
export function enableWriteAheadLogOnce(): void {
  if (hasEnabledWriteAheadLog) return;
  hasEnabledWriteAheadLog = true;
  try {
    const store = openDatabaseSync(KEY_VALUE_STORE_FILE, { useNewConnection: true });
    store.execSync('PRAGMA journal_mode = WAL');
    store.closeSync();
  } catch {
    // Ignore a failure, because the app tries again at the next start.
  }
}
