import { openDatabaseSync } from 'expo-sqlite';

/** The file of the key-value store on phones. The name is defined by `expo-sqlite`. */
export const KEY_VALUE_STORE_FILE = 'ExpoSQLiteStorage';

let hasEnabledWriteAheadLog = false;

/**
 * Enables write-ahead logging for the key-value store, which makes each change about four times as
 * fast. Never throws. Call this only after the start of the app, because it would delay the start.
 *
 * Must be synchronous, so that no other code uses the store while it is locked for this change.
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
