import { deleteDatabaseSync, openDatabaseSync } from 'expo-sqlite';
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
function overOwnConnection<Result>(work: (file: ReturnType<typeof openDatabaseSync>) => Result) {
  const file = openDatabaseSync(FILE, { useNewConnection: true });
  try {
    return work(file);
  } finally {
    file.closeSync();
  }
}

/** What follows a row, from either end of the table. */
const WAYS = [
  { first: 0, next: 'SELECT rowid AS id FROM storage WHERE rowid > ? ORDER BY rowid LIMIT 1' },
  {
    first: Number.MAX_SAFE_INTEGER,
    next: 'SELECT rowid AS id FROM storage WHERE rowid < ? ORDER BY rowid DESC LIMIT 1',
  },
];

/**
 * What can still be read: a damaged page has only some of the keys, or nothing but their order. Any
 * other failure passes, and costs no key.
 */
const readRest = (): Row[] =>
  overOwnConnection((file) => {
    // SQLite then reads also what is left of a file that was cut off.
    file.runSync('PRAGMA writable_schema = ON');
    const read = <Found>(statement: string, id: number): Found | null => {
      try {
        return file.getFirstSync<Found>(statement, id);
      } catch (error) {
        if (isDamage(error) || /no such table/.test(String(error))) return null;
        throw error;
      }
    };
    const rows = new Map<number, Row | null>();
    for (const { first, next } of WAYS) {
      let id = read<{ id: number }>(next, first)?.id;
      while (id !== undefined && !rows.has(id)) {
        rows.set(id, read<Row>('SELECT key, value FROM storage WHERE rowid = ?', id));
        id = read<{ id: number }>(next, id)?.id;
      }
    }
    return [...rows.values()].filter((row) => row !== null);
  });

function replaceFile(): void {
  const rest = readRest();
  closeFile();
  deleteDatabaseSync(FILE);
  // The library makes its table.
  Storage.getLengthSync();
  overOwnConnection((file) =>
    file.withTransactionSync(() =>
      rest.forEach(({ key, value }) =>
        file.runSync('INSERT INTO storage (key, value) VALUES (?, ?)', key, value),
      ),
    ),
  );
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
