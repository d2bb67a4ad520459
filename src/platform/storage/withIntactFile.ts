import {
  backupDatabaseSync,
  deleteDatabaseSync,
  openDatabaseSync,
  type SQLiteDatabase,
} from 'expo-sqlite';
import { Storage } from 'expo-sqlite/kv-store';
import { DatabaseError } from '../database/DatabaseError';

/** The file of the key-value store, which is the library's own. */
const FILE = 'ExpoSQLiteStorage';

interface Row {
  key: string;
  value: string;
}

const isDamage = (error: unknown): boolean => DatabaseError.from(error).failure === 'damaged';

function closeFile(): void {
  Storage.closeSync();
  // What failed while it was opened is open still, and the library counts who has it.
  const left = openDatabaseSync(FILE);
  try {
    for (;;) left.closeSync();
  } catch {
    // Nobody has it any more.
  }
}

/** Does something over a connection that nobody else has: where one is shared, one end ends it for all. */
function overOwnConnection<Result>(name: string, work: (database: SQLiteDatabase) => Result) {
  const database = openDatabaseSync(name, { useNewConnection: true });
  try {
    return work(database);
  } finally {
    database.closeSync();
  }
}

/** SQLite then also works with what is left of a file that was cut off. */
const ALLOW_CUT_OFF_FILE = 'PRAGMA writable_schema = ON';

/** Each reading ends at the first damaged page. The order of the keys has pages of its own. */
const READING_ORDERS = ['rowid', 'rowid DESC', 'key'];

/** A text goes on in zeros where a page is empty or the file ends. */
const READ_COMPLETE_ROW =
  'SELECT key, value FROM storage WHERE rowid = ? AND instr(key || value, char(0)) = 0';

const isUnreadable = (error: unknown): boolean =>
  isDamage(error) || /no such (table|column)/.test(String(error));

/** Does what the damage allows. Any other failure passes, and costs no key. */
function tryReading<Result>(read: () => Result, isExpected = isUnreadable): Result | undefined {
  try {
    return read();
  } catch (error) {
    if (isExpected(error)) return undefined;
    throw error;
  }
}

/** What can still be read, the oldest first. */
const readRest = (): Row[] =>
  overOwnConnection(FILE, (file) => {
    file.execSync(ALLOW_CUT_OFF_FILE);
    const ids = new Set<number>();
    for (const order of READING_ORDERS) {
      const rows = file.getEachSync<{ id: number }>(
        `SELECT rowid AS id FROM storage ORDER BY ${order}`,
      );
      tryReading(() => {
        for (const { id } of rows) ids.add(id);
      });
    }
    // A value whose end is missing looks like a failure of the disk.
    const isCutOff = (error: unknown) =>
      isUnreadable(error) || DatabaseError.from(error).failure === 'io';
    return [...ids]
      .sort((a, b) => a - b)
      .flatMap(
        (id) => tryReading(() => file.getFirstSync<Row>(READ_COMPLETE_ROW, id), isCutOff) ?? [],
      );
  });

/** Gives the file a new content in one step: an app that ends meanwhile finds the old one. */
const writeFile = (rows: Row[]): void =>
  overOwnConnection(':memory:', (fresh) => {
    // As the library makes it.
    fresh.execSync('CREATE TABLE storage (key TEXT PRIMARY KEY NOT NULL, value TEXT)');
    rows.forEach(({ key, value }) =>
      // A damaged file may have an older value, too.
      fresh.runSync('INSERT OR REPLACE INTO storage (key, value) VALUES (?, ?)', key, value),
    );
    overOwnConnection(FILE, (file) => {
      file.execSync(ALLOW_CUT_OFF_FILE);
      backupDatabaseSync({ sourceDatabase: fresh, destDatabase: file });
    });
  });

function replaceFile(): void {
  const rest = readRest();
  closeFile();
  try {
    writeFile(rest);
  } catch {
    // It is no database any more, or the disk has no room for both contents.
    deleteDatabaseSync(FILE);
    writeFile(rest);
  }
}

/**
 * Does it again with a new file where the old one is damaged, which would end the app at each start,
 * for good. At worst its user signs in once more, and finds the chats. Before that the file is opened
 * anew: the damage may be in this connection's memory only.
 */
export function withIntactFile<Result>(work: () => Result): Result {
  for (const remedy of [closeFile, replaceFile]) {
    try {
      return work();
    } catch (error) {
      if (!isDamage(error)) throw error;
      remedy();
    }
  }
  return work();
}
