import {
  closeSync,
  mkdtempSync,
  openSync,
  rmSync,
  statSync,
  truncateSync,
  writeFileSync,
  writeSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { logger } from '@/core/diagnostics';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { testDatabases } from '@/platform/database/testing';
import { durableStore } from '@/platform/durable-storage';
import { toast } from '@/platform/toast';
import { closeDatabase, getDatabase, markDatabaseInitialized } from '../db/connection';
import { migrateSchema } from '../db/migrateSchema';
import { resetDatabase_INTERNAL } from '../db/resetDatabase';
import { startFreshDatabase } from '../db/testing';
import { MessageRepository } from '../messages/MessageRepository';
import { userText } from './testing';
import { noteOwner, restoreUnsentMessages } from './unsentMessages';

jest.spyOn(logger, 'error').mockImplementation();
jest.spyOn(logger, 'warning').mockImplementation();

const COUNT = 400;
let folder: string;
let file: string;

beforeEach(async () => {
  jest.clearAllMocks();
  folder = mkdtempSync(join(tmpdir(), 'ombrin-'));
  file = join(folder, 'tascal_drizzle.db');
  testDatabases.folder = folder;
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'anna');
  await startFreshDatabase();
  await noteOwner();
  const texts = Array.from({ length: COUNT }, (_, i) =>
    userText(`m${i}`, { createdAt: i, content: `${i} `.repeat(60) }),
  );
  await MessageRepository.insertBatch('chat', texts);
});
afterEach(async () => {
  await closeDatabase();
  testDatabases.folder = null;
  rmSync(folder, { recursive: true });
});

/** What the user finds after the next start. */
async function comeBack(): Promise<number> {
  await resetDatabase_INTERNAL();
  await migrateSchema(await getDatabase());
  markDatabaseInitialized();
  await restoreUnsentMessages();
  return MessageRepository.getCount('chat');
}

const overwrite = (position: number, length: number) => {
  const descriptor = openSync(file, 'r+');
  writeSync(descriptor, Buffer.alloc(length, 'x'), 0, length, position);
  closeSync(descriptor);
};

it('saves what can be read around a damaged page, and tells how much is gone', async () => {
  await closeDatabase();
  const page = 4096;
  overwrite(Math.floor(statSync(file).size / page / 2) * page, page);
  const found = await comeBack();
  expect(found).toBeGreaterThan(COUNT * 0.9);
  expect(found).toBeLessThan(COUNT);
  expect(toast.error).toHaveBeenCalledTimes(1);
});

it('saves what is left of a file that was cut off', async () => {
  await closeDatabase();
  truncateSync(file, Math.floor(statSync(file).size / 2));
  const found = await comeBack();
  expect(found).toBeGreaterThan(COUNT * 0.35);
  const texts = await MessageRepository.getAllMessages('chat');
  expect(texts.every(({ id, content }) => content === `${id.slice(1)} `.repeat(60))).toBe(true);
  expect(toast.error).toHaveBeenCalledTimes(1);
});

it('tells when nothing can be read', async () => {
  await closeDatabase();
  writeFileSync(file, 'This is no database. '.repeat(500));
  expect(await comeBack()).toBe(0);
  expect(toast.error).toHaveBeenCalledTimes(1);
});

it('finds room on a full disk when the old file is gone', async () => {
  const set = jest.spyOn(durableStore, 'set').mockRejectedValueOnce(new Error('No room'));
  expect(await comeBack()).toBe(COUNT);
  expect(set).toHaveBeenCalledTimes(2);
  expect(toast.error).not.toHaveBeenCalled();
});
