import { openDatabaseSync } from 'expo-sqlite';

/** The file in which the library stores the key-value store on phones. */
export const KEY_VALUE_STORE_FILE = 'ExpoSQLiteStorage';

let hasEnabledWriteAheadLog = false;

/**
 * Enables write-ahead logging for the key-value store, which makes each change about four times as
 * fast. Never throws.
 *
 * The store is locked in the meantime. So this function is synchronous: no other code can try to
 * read the store before the lock ends. Call the function only after the start of the app, to keep
 * the start short.
 */
export function enableWriteAheadLogOnce(): void {
  if (hasEnabledWriteAheadLog) return;
  hasEnabledWriteAheadLog = true;
  try {
    const store = openDatabaseSync(KEY_VALUE_STORE_FILE, { useNewConnection: true });
    store.execSync('PRAGMA journal_mode = WAL');
    store.closeSync();
  } catch {
    // The write-ahead log could not be enabled. The app tries again at the next start.
  }
}
