import {
  closeSync,
  mkdtempSync,
  openSync,
  readFileSync,
  rmSync,
  writeFileSync,
  writeSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import BetterSqlite from 'better-sqlite3';
import { runWithStorageRepair } from './runWithStorageRepair';

const PAGE = 4096;
const nothing = (): void => undefined;
const mockFile = { path: '', beforeRead: nothing, beforeWrite: nothing };

const mockOpen = (name: string) => {
  const database = new BetterSqlite(name === ':memory:' ? name : mockFile.path);
  // Allow the pragma `writable_schema`, as phones do. The repair needs this pragma to read files
  // whose end is missing.
  database.unsafeMode();
  return {
    execSync: (sql: string) => void database.exec(sql),
    *getEachSync(sql: string) {
      mockFile.beforeRead();
      yield* database.prepare(sql).iterate();
    },
    getFirstSync(sql: string, ...params: unknown[]) {
      mockFile.beforeRead();
      return database.prepare(sql).get(...params) ?? null;
    },
    runSync: (sql: string, ...params: unknown[]) => database.prepare(sql).run(...params),
    serializeSync: () => database.serialize(),
    closeSync() {
      if (!database.open) throw new Error('Access to closed resource');
      database.close();
    },
  };
};
const mockDelete = () => rmSync(mockFile.path);
const mockBackUp = (source: ReturnType<typeof mockOpen>) => {
  mockFile.beforeWrite();
  writeFileSync(mockFile.path, source.serializeSync());
};
jest.mock('expo-sqlite', () => ({
  openDatabaseSync: (name: string) => mockOpen(name),
  deleteDatabaseSync: () => mockDelete(),
  backupDatabaseSync: ({ sourceDatabase }: { sourceDatabase: ReturnType<typeof mockOpen> }) =>
    mockBackUp(sourceDatabase),
}));
jest.mock('expo-sqlite/kv-store', () => ({ Storage: { closeSync: () => undefined } }));

/** Every tenth value is so long that SQLite stores it on separate pages of the database file. */
const getValue = (key: string): string => `${key} `.repeat(key.endsWith('0') ? 800 : 12);

/**
 * Returns the keys of all values. Marks keys whose value is wrong. Throws if the file is damaged.
 */
const readAll = (): string[] => {
  const database = new BetterSqlite(mockFile.path);
  try {
    const rows = database.prepare('SELECT key, value FROM storage ORDER BY rowid').all();
    return (rows as { key: string; value: string }[]).map(({ key, value }) =>
      value === getValue(key) ? key : `wrong ${key}`,
    );
  } finally {
    database.close();
  }
};

/**
 * Stores 300 values, and returns their keys. The row ids have a large gap, as in the file of a user
 * whose values were often replaced.
 */
function fillFile(): string[] {
  const database = new BetterSqlite(mockFile.path);
  database.exec('CREATE TABLE storage (key TEXT PRIMARY KEY NOT NULL, value TEXT)');
  const add = database.prepare('INSERT INTO storage (rowid, key, value) VALUES (?, ?, ?)');
  const keys = Array.from({ length: 300 }, (_, i) => `key ${i}`);
  database.transaction(() =>
    keys.forEach((key, i) => add.run(i < 150 ? i + 1 : i + 1_000_000, key, getValue(key))),
  )();
  database.close();
  return keys;
}

/**
 * Returns the byte position of a page that contains rows. `number` is the zero-based index of the
 * page among all pages with rows.
 */
function findRowPage(number: number): number {
  const database = new BetterSqlite(mockFile.path);
  const find = "SELECT pageno FROM dbstat WHERE name = 'storage' AND pagetype = 'leaf'";
  const leaves = database.prepare(find).pluck().all() as number[];
  database.close();
  return (leaves[number]! - 1) * PAGE;
}

function damageRowPage(number: number, content = Buffer.alloc(PAGE)): void {
  const position = findRowPage(number);
  const file = openSync(mockFile.path, 'r+');
  writeSync(file, content, 0, PAGE, position);
  closeSync(file);
}

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'ombrin-'));
  mockFile.path = join(folder, 'store');
  Object.assign(mockFile, { beforeRead: nothing, beforeWrite: nothing });
});
afterEach(() => rmSync(folder, { recursive: true }));

it('loses only the values of the damaged page', () => {
  const keys = fillFile();
  damageRowPage(3);
  expect(readAll).toThrow('malformed');
  const left = runWithStorageRepair(readAll);
  expect(left.length).toBeGreaterThan(250);
  expect(left.length).toBeLessThan(300);
  expect(left).toEqual(expect.arrayContaining([keys[0], keys[299]]));
});

it('keeps only complete values if the end of the file is missing', () => {
  const keys = fillFile();
  const whole = readFileSync(mockFile.path);
  const counts: number[] = [];
  for (let size = PAGE / 2; size < whole.length; size += 3 * PAGE + 1234) {
    writeFileSync(mockFile.path, whole.subarray(0, size));
    const left = runWithStorageRepair(readAll);
    expect(keys).toEqual(expect.arrayContaining(left));
    counts.push(left.length);
  }
  expect(counts[0]).toBe(0);
  expect(counts.at(-1)).toBeGreaterThan(280);
});

it('keeps the newer value if a damaged file has two for the same key', () => {
  fillFile();
  const before = readFileSync(mockFile.path);
  const database = new BetterSqlite(mockFile.path);
  database.exec("DELETE FROM storage WHERE key = 'key 1'");
  database.prepare('INSERT INTO storage (key, value) VALUES (?, ?)').run('key 1', 'new');
  database.close();
  const position = findRowPage(0);
  damageRowPage(0, before.subarray(position, position + PAGE));
  damageRowPage(3);
  const left = runWithStorageRepair(readAll);
  expect(left).toContain('wrong key 1');
  expect(left).not.toContain('key 1');
  expect(left.length).toBeGreaterThan(250);
});

it('does not replace the file if reading fails for another reason', () => {
  fillFile();
  damageRowPage(3);
  mockFile.beforeRead = () => {
    throw new Error('database is locked');
  };
  expect(() => runWithStorageRepair(readAll)).toThrow('database is locked');
  mockFile.beforeRead = nothing;
  expect(runWithStorageRepair(readAll).length).toBeGreaterThan(250);
});

it('deletes the old file first if the disk has no space for both', () => {
  fillFile();
  damageRowPage(3);
  mockFile.beforeWrite = () => {
    if (readFileSync(mockFile.path).length > 0) throw new Error('database or disk is full');
  };
  expect(runWithStorageRepair(readAll).length).toBeGreaterThan(250);
});
