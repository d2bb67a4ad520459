import {
  backupDatabaseSync,
  deleteDatabaseSync,
  openDatabaseSync,
  type SQLiteDatabase,
} from 'expo-sqlite';
import { Storage } from 'expo-sqlite/kv-store';
import { DatabaseError } from '../database/DatabaseError';

/*
 * Repairs the file of the key-value store on phones. A damaged file would make the app crash at every
 * start. The repair keeps all values that can still be read. In the worst case, the user must sign in
 * again, but the messages are in another file.
 */

/** The file in which the library stores the key-value store. */
const FILE = 'ExpoSQLiteStorage';

interface Row {
  key: string;
  value: string;
}

const isDamage = (error: unknown): boolean => DatabaseError.from(error).failure === 'damaged';

/**
 * Runs the work, and repairs the key-value store if its file is damaged. First reopens the file, in
 * case only the memory of the connection is damaged. Then replaces the file.
 */
export function withIntactFile<Result>(work: () => Result): Result {
  for (const repair of [closeFile, replaceFile]) {
    try {
      return work();
    } catch (error) {
      if (!isDamage(error)) throw error;
      repair();
    }
  }
  return work();
}

/** Closes the file, so that the library opens it again. */
function closeFile(): void {
  Storage.closeSync();
  // If the library failed while opening the file, it still counts that connection as open. Close the
  // file until that throws.
  const connection = openDatabaseSync(FILE);
  try {
    for (;;) connection.closeSync();
  } catch {
    // All connections are closed.
  }
}

/** Creates a new file with all values that can be read from the damaged one. */
function replaceFile(): void {
  const rows = readIntactRows();
  closeFile();
  try {
    writeFile(rows);
  } catch {
    // The file is not a database any more, or the disk has no space for the old and the new content.
    deleteDatabaseSync(FILE);
    writeFile(rows);
  }
}

/** Makes SQLite accept a file whose end is missing. */
const ALLOW_INCOMPLETE_FILE = 'PRAGMA writable_schema = ON';

/**
 * Each query ends at the first damaged page, so several orders find more rows. The order by key uses
 * the index, which has pages of its own.
 */
const READING_ORDERS = ['rowid', 'rowid DESC', 'key'];

/** If a part of a text is missing, SQLite returns zeros instead. This query skips such rows. */
const READ_COMPLETE_ROW =
  'SELECT key, value FROM storage WHERE rowid = ? AND instr(key || value, char(0)) = 0';

/** Reads all rows that are not damaged, oldest first. */
const readIntactRows = (): Row[] =>
  withOwnConnection(FILE, (file) => {
    file.execSync(ALLOW_INCOMPLETE_FILE);
    const ids = new Set<number>();
    for (const order of READING_ORDERS) {
      const rows = file.getEachSync<{ id: number }>(
        `SELECT rowid AS id FROM storage ORDER BY ${order}`,
      );
      ignoreErrors(isUnreadable, () => {
        for (const { id } of rows) ids.add(id);
      });
    }
    // If the end of a value is missing, SQLite reports an I/O error.
    const isIncomplete = (error: unknown) =>
      isUnreadable(error) || DatabaseError.from(error).failure === 'io';
    return [...ids]
      .sort((a, b) => a - b)
      .flatMap((id) => {
        const row = ignoreErrors(isIncomplete, () => file.getFirstSync<Row>(READ_COMPLETE_ROW, id));
        return row ?? [];
      });
  });

const isUnreadable = (error: unknown): boolean =>
  isDamage(error) || /no such (table|column)/.test(String(error));

/**
 * Returns undefined if the work fails with an expected error. Throws all other errors, for example if
 * the file is busy. The caller must then leave the file as it is, and no value is lost.
 */
function ignoreErrors<Result>(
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
const writeFile = (rows: Row[]): void =>
  withOwnConnection(':memory:', (newContent) => {
    // The same table as the library creates.
    newContent.execSync('CREATE TABLE storage (key TEXT PRIMARY KEY NOT NULL, value TEXT)');
    for (const { key, value } of rows) {
      // A damaged file may have two rows for a key. The newer one comes last.
      newContent.runSync('INSERT OR REPLACE INTO storage (key, value) VALUES (?, ?)', key, value);
    }
    withOwnConnection(FILE, (file) => {
      file.execSync(ALLOW_INCOMPLETE_FILE);
      backupDatabaseSync({ sourceDatabase: newContent, destDatabase: file });
    });
  });

/** Runs the work with a new connection. Closing a shared connection would close it for all its users. */
function withOwnConnection<Result>(name: string, work: (database: SQLiteDatabase) => Result) {
  const database = openDatabaseSync(name, { useNewConnection: true });
  try {
    return work(database);
  } finally {
    database.closeSync();
  }
}
