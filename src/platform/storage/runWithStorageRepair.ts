import {
  backupDatabaseSync,
  deleteDatabaseSync,
  openDatabaseSync,
  type SQLiteDatabase,
} from 'expo-sqlite';
import { Storage } from 'expo-sqlite/kv-store';
import { DatabaseError } from '../database/DatabaseError';
import { KEY_VALUE_STORE_FILE } from './keyValueStoreFile';

/*
 * Repairs the file of the key-value store on phones. Without a repair, a damaged file would make
 * the app crash at every start. All values that can still be read are kept. In the worst case, the
 * user must sign in again. No messages are lost, because they are in another file.
 */

interface KeyValueRow {
  key: string;
  value: string;
}

const isCorruptionError = (error: unknown): boolean =>
  DatabaseError.from(error).failure === 'damaged';

/**
 * Runs `work`. If the file of the key-value store is damaged, reopens the file and retries. If that
 * does not help, replaces the file and retries once more.
 */
export function runWithStorageRepair<Result>(work: () => Result): Result {
  for (const repair of [closeKeyValueDatabase, replaceDamagedKeyValueDatabase]) {
    try {
      return work();
    } catch (error) {
      if (!isCorruptionError(error)) throw error;
      repair();
    }
  }
  return work();
}

/**
 * Closes the file of the key-value store, so that the next read or write opens the file again. This
 * is enough if the file is intact, and only its data in the app's memory is corrupt.
 */
function closeKeyValueDatabase(): void {
  Storage.closeSync();
  // The library counts how often the file was opened, including failed attempts. It closes the file
  // only after the same number of `closeSync` calls, so call `closeSync` until it fails.
  const connection = openDatabaseSync(KEY_VALUE_STORE_FILE);
  try {
    for (;;) connection.closeSync();
  } catch {
    // Calling `closeSync` for a closed file throws an error, which ends the loop as intended.
  }
}

/** Creates a new file with all values that can be read from the damaged one. */
function replaceDamagedKeyValueDatabase(): void {
  const rows = readIntactRows();
  closeKeyValueDatabase();
  try {
    replaceKeyValueDatabaseContent(rows);
  } catch {
    // The damaged file could not be overwritten, for example because the disk is full. Delete the
    // file, and write the readable values to a new file.
    deleteDatabaseSync(KEY_VALUE_STORE_FILE);
    replaceKeyValueDatabaseContent(rows);
  }
}

/** Makes SQLite open a truncated file or a file with a corrupt schema, instead of rejecting it. */
const IGNORE_SCHEMA_CORRUPTION_SQL = 'PRAGMA writable_schema = ON';

/**
 * The orders in which to read the rows. A query stops at the first damaged page of the file, so
 * reading in several orders finds more rows. The order by key uses the index, which is stored on
 * separate pages.
 */
const SQL_SORT_ORDERS_TO_FIND_INTACT_ROWS = ['rowid', 'rowid DESC', 'key'];

/**
 * Skips rows whose text is damaged. SQLite fills the missing part of a text with NUL characters, so
 * the query excludes texts that contain them.
 */
const SELECT_INTACT_ROW_SQL =
  'SELECT key, value FROM storage WHERE rowid = ? AND instr(key || value, char(0)) = 0';

/** Reads all rows that are not damaged, oldest first. */
const readIntactRows = (): KeyValueRow[] =>
  runWithNewDatabaseConnection(KEY_VALUE_STORE_FILE, (file) => {
    file.execSync(IGNORE_SCHEMA_CORRUPTION_SQL);
    const ids = new Set<number>();
    for (const order of SQL_SORT_ORDERS_TO_FIND_INTACT_ROWS) {
      const rows = file.getEachSync<{ id: number }>(
        `SELECT rowid AS id FROM storage ORDER BY ${order}`,
      );
      ignoreExpectedErrors(isUnreadableFileError, () => {
        for (const { id } of rows) ids.add(id);
      });
    }
    // Whether an error means that a row is corrupt or truncated. For a truncated value, SQLite
    // reports an I/O error.
    const isIncomplete = (error: unknown) =>
      isUnreadableFileError(error) || DatabaseError.from(error).failure === 'io';
    return [...ids]
      .sort((a, b) => a - b)
      .flatMap((id) => {
        const row = ignoreExpectedErrors(isIncomplete, () =>
          file.getFirstSync<KeyValueRow>(SELECT_INTACT_ROW_SQL, id),
        );
        return row ?? [];
      });
  });

const isUnreadableFileError = (error: unknown): boolean =>
  isCorruptionError(error) || /no such (table|column)/.test(String(error));

/**
 * Runs `work`, and returns undefined after an expected error. Rethrows all other errors to stop the
 * repair, because the file may be intact, for example if it is only locked.
 */
function ignoreExpectedErrors<Result>(
  isExpected: (error: unknown) => boolean,
  work: () => Result,
): Result | undefined {
  try {
    return work();
  } catch (error) {
    if (isExpected(error)) return undefined;
    throw error;
  }
}

/** Replaces the content of the file in one step, so that a crash cannot leave it incomplete. */
const replaceKeyValueDatabaseContent = (rows: KeyValueRow[]): void =>
  runWithNewDatabaseConnection(':memory:', (newContent) => {
    // Create the table exactly as `expo-sqlite` does.
    newContent.execSync('CREATE TABLE storage (key TEXT PRIMARY KEY NOT NULL, value TEXT)');
    for (const { key, value } of rows) {
      // The damaged file may contain two rows for a key. Keep the second one, which is newer.
      newContent.runSync('INSERT OR REPLACE INTO storage (key, value) VALUES (?, ?)', key, value);
    }
    runWithNewDatabaseConnection(KEY_VALUE_STORE_FILE, (file) => {
      file.execSync(IGNORE_SCHEMA_CORRUPTION_SQL);
      backupDatabaseSync({ sourceDatabase: newContent, destDatabase: file });
    });
  });

/**
 * Runs `work` with a new connection, and closes that connection. Closing a shared connection would
 * affect all its users.
 */
function runWithNewDatabaseConnection<Result>(
  name: string,
  work: (database: SQLiteDatabase) => Result,
) {
  const database = openDatabaseSync(name, { useNewConnection: true });
  try {
    return work(database);
  } finally {
    database.closeSync();
  }
}
