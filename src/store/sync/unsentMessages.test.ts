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

import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { TransactionalDatabase } from '@/platform/database';
import { testDatabaseSettings } from '@/platform/database/testing';
import { durableStore } from '@/platform/durable-storage';
import { toast } from '@/platform/toast';
import { closeDatabase, getDatabase, markDatabaseInitialized } from '../db/connection';
import { migrateSchema } from '../db/migrateSchema';
import { resetDatabase_INTERNAL } from '../db/resetDatabase';
import { createTestDatabase, storeSignedInUserAsDatabaseOwner } from '../db/testing';
import { MessageRepository } from '../messages/MessageRepository';
import { messageToRow } from '../messages/rows';
import { readUnsentMessageRows } from './readUnsentMessageRows';
import { readSavedUnsentMessages, saveUnsentMessages } from './savedUnsentMessages';
import { createUserTextMessage } from './testing';
import { storeUnsentMessagesInDatabase } from './storeUnsentMessagesInDatabase';

const COUNT = 400;
let folder: string;
let file: string;

beforeEach(async () => {
  jest.clearAllMocks();
  folder = mkdtempSync(join(tmpdir(), 'ombrin-'));
  file = join(folder, 'tascal_drizzle.db');
  testDatabaseSettings.folder = folder;
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'anna');
  await createTestDatabase();
  await storeSignedInUserAsDatabaseOwner();
  const texts = Array.from({ length: COUNT }, (_, i) =>
    createUserTextMessage(`m${i}`, { createdAt: i, content: `${i} `.repeat(60) }),
  );
  await MessageRepository.insertBatch('chat', texts);
});
afterEach(async () => {
  await closeDatabase();
  testDatabaseSettings.folder = null;
  rmSync(folder, { recursive: true });
});

/** Replaces the database, restores the unsent messages, and returns their number. */
async function replaceDatabase(): Promise<number> {
  await resetDatabase_INTERNAL();
  await migrateSchema(await getDatabase());
  markDatabaseInitialized();
  await storeUnsentMessagesInDatabase();
  return MessageRepository.getCount('chat');
}

const overwrite = (position: number, length: number) => {
  const descriptor = openSync(file, 'r+');
  writeSync(descriptor, Buffer.alloc(length, 'x'), 0, length, position);
  closeSync(descriptor);
};

it('restores the messages outside of a damaged page, and shows how many are lost', async () => {
  await closeDatabase();
  const page = 4096;
  overwrite(Math.floor(statSync(file).size / page / 2) * page, page);
  const found = await replaceDatabase();
  expect(found).toBeGreaterThan(COUNT * 0.9);
  expect(found).toBeLessThan(COUNT);
  expect(toast.error).toHaveBeenCalledTimes(1);
});

it('restores messages from a file whose end is missing', async () => {
  await closeDatabase();
  truncateSync(file, Math.floor(statSync(file).size / 2));
  const found = await replaceDatabase();
  expect(found).toBeGreaterThan(COUNT * 0.35);
  const texts = await MessageRepository.getAllMessages('chat');
  expect(texts.every(({ id, content }) => content === `${id.slice(1)} `.repeat(60))).toBe(true);
  expect(toast.error).toHaveBeenCalledTimes(1);
});

it('restores messages with high row ids if the last page is damaged', async () => {
  const database = await getDatabase();
  await database.run("UPDATE messages SET rowid = 1000000 WHERE id = 'm7'");
  testDatabaseSettings.beforeStatement = (sql) => {
    const canRead = sql.includes('sqlite_master') || sql.includes('BETWEEN');
    if (!canRead) throw new Error('database disk image is malformed');
  };
  const { rows, lostCount } = await readUnsentMessageRows(database);
  testDatabaseSettings.beforeStatement = null;
  expect(rows).toHaveLength(COUNT);
  expect(lostCount).toBe('unknown');
});

it('restores the messages after thousands of damaged rows, even if the index lacks most', async () => {
  const DAMAGED_COUNT = 6000;
  const row = messageToRow('chat', createUserTextMessage('m'));
  const database = {
    execute: async () => undefined,
    first: async () => ({ last: 2 * DAMAGED_COUNT }),
    all: async (sql: string, [from, to] = [0, 0]) => {
      if (sql.includes('INDEXED BY')) return [{ rowid: DAMAGED_COUNT + 1 }];
      if (from <= DAMAGED_COUNT) throw new Error('database disk image is malformed');
      return Array.from({ length: to - from + 1 }, () => row);
    },
  };
  const { rows } = await readUnsentMessageRows(database as unknown as TransactionalDatabase);
  expect(rows.length).toBeGreaterThan(DAMAGED_COUNT * 0.99);
});

it('shows a message if nothing can be restored', async () => {
  await closeDatabase();
  writeFileSync(file, 'This is no database. '.repeat(500));
  expect(await replaceDatabase()).toBe(0);
  expect(toast.error).toHaveBeenCalledTimes(1);
});

it('saves the messages on a full disk after deleting the old file', async () => {
  expectLogs('No space for the unsent messages');
  const set = jest.spyOn(durableStore, 'set').mockRejectedValueOnce(new Error('No space'));
  expect(await replaceDatabase()).toBe(COUNT);
  expect(set).toHaveBeenCalledTimes(2);
  expect(toast.error).not.toHaveBeenCalled();
});

const createRow = (id: string) => messageToRow('chat', createUserTextMessage(id));

it('saves each message once, even if several saves overlap', async () => {
  await Promise.all(['a', 'b'].map((id) => saveUnsentMessages('anna', [createRow(id)])));
  await saveUnsentMessages('anna', [createRow('a')]);
  const rows = await readSavedUnsentMessages('anna');
  expect(rows.map(({ id }) => id)).toEqual(['a', 'b']);
});

it('keeps messages that are saved while earlier ones are being restored', async () => {
  await saveUnsentMessages('anna', [createRow('early')]);
  let saving: Promise<void> | undefined;
  testDatabaseSettings.beforeStatement = (sql) => {
    if (sql.includes('INSERT INTO messages'))
      saving ??= saveUnsentMessages('anna', [createRow('late')]);
  };
  await storeUnsentMessagesInDatabase();
  testDatabaseSettings.beforeStatement = null;
  await saving;
  await storeUnsentMessagesInDatabase();
  expect(await MessageRepository.getByIds(['early', 'late'])).toHaveLength(2);
  expect(await readSavedUnsentMessages('anna')).toEqual([]);
});
