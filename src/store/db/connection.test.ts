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
import { testDatabases } from '@/platform/database/testing';
import { MessageRepository } from '../messages/MessageRepository';
import {
  closeDatabase,
  getDatabase,
  getFirst,
  isDatabaseInitialized,
  markDatabaseInitialized,
  remakeDatabase,
  runSQL,
  withTransaction,
  workBeside,
} from './connection';
import { startFreshDatabase } from './testing';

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
  testDatabases.folder = folder;
});
afterEach(async () => {
  await closeDatabase();
  rmSync(folder, { recursive: true });
});

it('opens the file once for all who ask at the same time, and again after it was closed', async () => {
  const [one, other] = await Promise.all([getDatabase(), getDatabase()]);
  expect(one).toBe(other);
  markDatabaseInitialized();
  expect(isDatabaseInitialized()).toBe(true);
  await runSQL('CREATE TABLE t (a)');
  const closing = closeDatabase();
  expect(isDatabaseInitialized()).toBe(false);
  expect(await getFirst('SELECT COUNT(*) AS count FROM t')).toEqual({ count: 0 });
  await closing;
  expect(() => markDatabaseInitialized()).not.toThrow();
});

it('resets to an empty file without a trace of the old one', async () => {
  await startFreshDatabase();
  await MessageRepository.insert('chat', { id: 'a', role: 'user', content: 'x', createdAt: 1 });
  await closeDatabase();
  // What a crash leaves behind would be read into the new file.
  for (const suffix of ['-wal', '-shm', '-journal']) writeFileSync(file + suffix, 'left over');
  rmSync(file);
  await remakeDatabase();
  expect(isDatabaseInitialized()).toBe(false);
  expect(await getFirst('SELECT COUNT(*) AS count FROM sqlite_master')).toEqual({ count: 0 });
});

it('keeps the old file, and says so, when nothing could be saved out of it', async () => {
  await runSQL('CREATE TABLE t (a)');
  const logged = jest.spyOn(console, 'error').mockImplementation();
  const save = () => Promise.reject(new Error('No room'));
  await expect(remakeDatabase(save)).resolves.toBe(false);
  expect(logged).toHaveBeenCalled();
  logged.mockRestore();
  expect(await getFirst('SELECT COUNT(*) AS count FROM t')).toEqual({ count: 0 });
});

describe('a file that cannot be used', () => {
  const fill = async () => {
    await startFreshDatabase();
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
        const descriptor = openSync(file, 'r+');
        const noise = Buffer.alloc(8192, 'x');
        writeSync(descriptor, noise, 0, noise.length, statSync(file).size / 2);
        closeSync(descriptor);
      },
    ],
  ])('is told as damaged when it is %s', async (_, spoil) => {
    await fill();
    spoil();
    await expect(getDatabase()).rejects.toMatchObject({ failure: 'damaged' });
  });

  it('is told as busy while another one holds it, and opens afterwards', async () => {
    await fill();
    const other = new BetterSqlite(file);
    other.exec('PRAGMA locking_mode = EXCLUSIVE; BEGIN EXCLUSIVE;');
    await expect(getDatabase()).rejects.toMatchObject({ failure: 'busy' });
    other.close();
    expect(await MessageRepository.getCount('chat')).toBe(500);
  });
});

it('lets nothing between the statements of a transaction', async () => {
  await runSQL('CREATE TABLE t (a)');
  const failing = withTransaction(async (connection) => {
    await connection.run('INSERT INTO t VALUES (1)');
    await new Promise((resolve) => setTimeout(resolve, 5));
    throw new Error('no');
  });
  const beside = runSQL('INSERT INTO t VALUES (2)');
  await expect(failing).rejects.toThrow('no');
  await beside;
  expect(await getFirst('SELECT group_concat(a) AS all_of FROM t')).toEqual({ all_of: '2' });
});

it('goes on while long work is done beside it, which the file outlasts', async () => {
  await runSQL('PRAGMA journal_mode = WAL');
  await runSQL('CREATE TABLE t (a)');
  let goOn = () => {};
  const pause = new Promise<void>((resolve) => (goOn = resolve));
  const seen: unknown[] = [];
  const long = workBeside(async (database) => {
    await pause;
    seen.push(await database.first('SELECT a FROM t'));
  });
  await runSQL('INSERT INTO t VALUES (1)');
  const remaking = remakeDatabase();
  await new Promise((resolve) => setTimeout(resolve, 30));
  goOn();
  await Promise.all([long, remaking]);
  expect(seen).toEqual([{ a: 1 }]);
  expect(await getFirst('SELECT 1 FROM sqlite_master')).toBeNull();
});
