/*
 * Exercises the shared database connection against real SQLite files: opening, closing, replacing
 * a file, damage, locks and transactions. Each test gets its own temporary folder, but the
 * connection is shared state, so the hooks must point it at the new folder before a test and close
 * it afterwards. Several tests leave a promise unawaited on purpose, so that operations overlap.
 * They then query through the shared connection to see which data has survived.
 */
import {
  closeSync,
  mkdtempSync,
  openSync,
  rmSync,
  statSync,
  writeFileSync,
  writeSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import BetterSqlite from 'better-sqlite3';
import * as platformDatabase from '@/platform/database';
import { testDatabaseSettings } from '@/platform/database/testing';
import { MessageRepository } from '../messages/MessageRepository';
import {
  closeDatabase,
  getDatabase,
  isDatabaseInitialized,
  markDatabaseInitialized,
} from './connection';
import { migrateSchema } from './migrateSchema';
import { recreateDatabase } from './recreateDatabase';
import { getFirst, runSQL, withTransaction } from './runSql';
import { withSeparateConnection } from './separateConnection';
import { createTestDatabase, recreateDatabaseWithoutBackup } from './testing';

jest.mock('@/platform/device', () => ({
  ...jest.requireActual('@/platform/device'),
  isWeb: false,
}));

const NAME = 'tascal_drizzle.db';
let folder: string;
let file: string;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'ombrin-'));
  file = join(folder, NAME);
  testDatabaseSettings.folder = folder;
});
// Closing comes first, because the connection outlives a test. Otherwise, the next test would
// continue on this test's file instead of opening one in its own folder.
afterEach(async () => {
  await closeDatabase();
  rmSync(folder, { recursive: true });
});

it('opens one connection for concurrent callers, and a new one after closing', async () => {
  const [one, other] = await Promise.all([getDatabase(), getDatabase()]);
  expect(one).toBe(other);
  markDatabaseInitialized();
  expect(isDatabaseInitialized()).toBe(true);
  await runSQL('CREATE TABLE t (a)');
  const closing = closeDatabase();
  expect(isDatabaseInitialized()).toBe(false);
  // `closing` is still unawaited here, so this query overlaps with the close. It must reach a new
  // connection to the same file, where the empty table `t` still exists.
  expect(await getFirst('SELECT COUNT(*) AS count FROM t')).toEqual({ count: 0 });
  await closing;
  expect(() => markDatabaseInitialized()).not.toThrow();
});

it('recreates the database without any data of the old file', async () => {
  await createTestDatabase();
  await MessageRepository.insert('chat', { id: 'a', role: 'user', content: 'x', createdAt: 1 });
  await closeDatabase();
  // Simulate the log files that a crash leaves behind. SQLite would load them into the new
  // database.
  for (const suffix of ['-wal', '-shm', '-journal']) writeFileSync(file + suffix, 'left over');
  // Removes only the main file, so that the three files with suffixes stay behind for the
  // replacement to deal with.
  rmSync(file);
  await recreateDatabaseWithoutBackup();
  expect(isDatabaseInitialized()).toBe(false);
  expect(await getFirst('SELECT COUNT(*) AS count FROM sqlite_master')).toEqual({ count: 0 });
});

it('keeps the newest messages, which are only in the transaction log, if the file cannot be deleted', async () => {
  expectLogs('Failed to replace the old database');
  await createTestDatabase();
  // A second connection prevents SQLite from checkpointing the write-ahead log when the app closes
  // the database.
  const other = new BetterSqlite(file);
  // SQLite opens a file lazily, so this connection needs a real read before it counts as a second
  // user of the database.
  other.prepare('SELECT COUNT(*) FROM messages').get();
  await MessageRepository.insert('chat', { id: 'a', role: 'user', content: 'x', createdAt: 1 });
  jest.spyOn(platformDatabase, 'deleteDatabase').mockRejectedValueOnce(new Error('locked'));
  // False means that the old file is still there. The rejection is mocked for one call only, so
  // later deletions work again.
  await expect(recreateDatabaseWithoutBackup()).resolves.toBe(false);
  other.close();
  expect(await MessageRepository.getCount('chat')).toBe(1);
});

it('reports success even if other code creates tables in the new database immediately', async () => {
  await createTestDatabase();
  // Holds a promise, not a boolean. Without an `await`, the next line asks for the database while
  // the replacement is still running.
  const isReplaced = recreateDatabaseWithoutBackup();
  await getDatabase().then(migrateSchema);
  await expect(isReplaced).resolves.toBe(true);
});

it('keeps the old file if its data cannot be saved', async () => {
  expectLogs('Failed to replace the old database');
  await runSQL('CREATE TABLE t (a)');
  const rescueData = () => Promise.reject(new Error('No space'));
  await expect(recreateDatabase(rescueData)).resolves.toBe(false);
  expect(await getFirst('SELECT COUNT(*) AS count FROM t')).toEqual({ count: 0 });
});

describe('a file that cannot be opened', () => {
  // Stores 500 messages of 120 characters, thus 60,000 characters, so that the middle of the file
  // lies far from its header and its end.
  const fill = async () => {
    await createTestDatabase();
    const messages = Array.from({ length: 500 }, (_, i) => ({
      id: `m${i}`,
      role: 'user' as const,
      content: 'words '.repeat(20),
      createdAt: i,
    }));
    await MessageRepository.insertBatch('chat', messages);
    await closeDatabase();
  };

  it.each([
    ['no database', () => writeFileSync(file, 'This is no database. '.repeat(500))],
    [
      'damaged',
      () => {
        // The flag `r+` overwrites bytes in place, while `w` would empty the file first.
        const descriptor = openSync(file, 'r+');
        const noise = Buffer.alloc(8192, 'x');
        // Starts at half the file size. In a file of 81,920 bytes, this replaces bytes 40,960 to
        // 49,151. The header stays intact, so the damage shows only when the content is checked.
        writeSync(descriptor, noise, 0, noise.length, statSync(file).size / 2);
        closeSync(descriptor);
      },
    ],
  ])('is reported as damaged if it is %s', async (_, damageFile) => {
    expectLogs('quick_check failed');
    allowLogs('[DB]', 'enableWAL');
    await fill();
    damageFile();
    await expect(getDatabase()).rejects.toMatchObject({ failure: 'damaged' });
  });

  it('is reported as busy while another connection locks it, and opens afterwards', async () => {
    expectLogs('Failed to enable WAL', 'enableWAL', 'quick_check error');
    await fill();
    const other = new BetterSqlite(file);
    // In WAL mode, `BEGIN EXCLUSIVE` alone would still let other connections read. The exclusive
    // locking mode keeps them out entirely.
    other.exec('PRAGMA locking_mode = EXCLUSIVE; BEGIN EXCLUSIVE;');
    await expect(getDatabase()).rejects.toMatchObject({ failure: 'busy' });
    other.close();
    expect(await MessageRepository.getCount('chat')).toBe(500);
  });
});

it('runs no other statements during a transaction', async () => {
  await runSQL('CREATE TABLE t (a)');
  const failing = withTransaction(async (connection) => {
    await connection.run('INSERT INTO t VALUES (1)');
    // Keeps the transaction open for a moment, so that the insert of 2 is requested before the
    // rollback.
    await new Promise((resolve) => setTimeout(resolve, 5));
    throw new Error('no');
  });
  const beside = runSQL('INSERT INTO t VALUES (2)');
  await expect(failing).rejects.toThrow('no');
  await beside;
  // Had the insert of 2 joined the transaction, the rollback would have removed it too, and the
  // result would be null. Without a rollback, 1 would also appear.
  expect(await getFirst('SELECT group_concat(a) AS all_of FROM t')).toEqual({ all_of: '2' });
});

it('runs statements during work on a separate connection, and keeps the file until its end', async () => {
  await runSQL('PRAGMA journal_mode = WAL');
  await runSQL('CREATE TABLE t (a)');
  let finishWork = () => {};
  const isFinished = new Promise<void>((resolve) => (finishWork = resolve));
  const seen: unknown[] = [];
  const long = withSeparateConnection(async (database) => {
    await isFinished;
    seen.push(await database.first('SELECT a FROM t'));
  });
  // This would wait forever if statements queued behind the separate connection, because
  // `finishWork` is called only further down.
  await runSQL('INSERT INTO t VALUES (1)');
  const remaking = recreateDatabaseWithoutBackup();
  // Gives the replacement time to delete the file too early, which the read in `long` would then
  // reveal.
  await new Promise((resolve) => setTimeout(resolve, 30));
  finishWork();
  await Promise.all([long, remaking]);
  expect(seen).toEqual([{ a: 1 }]);
  expect(await getFirst('SELECT 1 FROM sqlite_master')).toBeNull();
});
