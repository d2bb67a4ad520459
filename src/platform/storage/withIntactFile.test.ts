import { closeSync, mkdtempSync, openSync, rmSync, writeSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import BetterSqlite from 'better-sqlite3';
import { withIntactFile } from './withIntactFile';

const PAGE = 4096;
const mockFile = { path: '', beforeRead: () => undefined as void };

const mockOpen = () => {
  const database = new BetterSqlite(mockFile.path);
  return {
    getFirstSync(sql: string, ...params: unknown[]) {
      mockFile.beforeRead();
      return database.prepare(sql).get(...params) ?? null;
    },
    runSync: (sql: string, ...params: unknown[]) => database.prepare(sql).run(...params),
    withTransactionSync: (work: () => void) => database.transaction(work)(),
    closeSync() {
      if (!database.open) throw new Error('Access to closed resource');
      database.close();
    },
  };
};
const mockDelete = () => rmSync(mockFile.path);
const mockMakeTable = () => {
  const database = new BetterSqlite(mockFile.path);
  database.exec('CREATE TABLE IF NOT EXISTS storage (key TEXT PRIMARY KEY NOT NULL, value TEXT);');
  database.close();
};
jest.mock('expo-sqlite', () => ({
  openDatabaseSync: () => mockOpen(),
  deleteDatabaseSync: () => mockDelete(),
}));
jest.mock('expo-sqlite/kv-store', () => ({
  Storage: { closeSync: () => undefined, getLengthSync: () => mockMakeTable() },
}));

/** The order of the keys is read with the keys themselves, so any damage there shows. */
const readAll = (): string[] => {
  const database = new BetterSqlite(mockFile.path);
  try {
    const rows = database.prepare('SELECT key, value FROM storage ORDER BY rowid').all();
    return (rows as { key: string }[]).map(({ key }) => key);
  } finally {
    database.close();
  }
};

/** Three hundred values, the newest of which were changed so often that their place is far up. */
function fillFile(): string[] {
  mockMakeTable();
  const database = new BetterSqlite(mockFile.path);
  const add = database.prepare('INSERT INTO storage (rowid, key, value) VALUES (?, ?, ?)');
  const keys = Array.from({ length: 300 }, (_, i) => `key ${i}`);
  database.transaction(() =>
    keys.forEach((key, i) => add.run(i < 150 ? i + 1 : i + 1_000_000, key, 'x'.repeat(100))),
  )();
  database.close();
  return keys;
}

function damagePage(page: number): void {
  const file = openSync(mockFile.path, 'r+');
  writeSync(file, Buffer.alloc(PAGE), 0, PAGE, (page - 1) * PAGE);
  closeSync(file);
}

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'ombrin-'));
  mockFile.path = join(folder, 'store');
  mockFile.beforeRead = () => undefined;
});
afterEach(() => rmSync(folder, { recursive: true }));

it('loses the values of a damaged page, and no others', () => {
  const keys = fillFile();
  damagePage(6);
  expect(readAll).toThrow('malformed');
  const left = withIntactFile(readAll);
  expect(left.length).toBeGreaterThan(250);
  expect(left.length).toBeLessThan(300);
  expect(left).toEqual(expect.arrayContaining([keys[0], keys[299]]));
});

it('leaves the file alone while what is left in it cannot be read for another reason', () => {
  fillFile();
  damagePage(6);
  mockFile.beforeRead = () => {
    throw new Error('database is locked');
  };
  expect(() => withIntactFile(readAll)).toThrow('database is locked');
  mockFile.beforeRead = () => undefined;
  expect(withIntactFile(readAll).length).toBeGreaterThan(250);
});
