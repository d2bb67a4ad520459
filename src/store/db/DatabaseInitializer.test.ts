import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import BetterSqlite from 'better-sqlite3';
import { apiClient } from '@/core/api';
import { API_STORAGES } from '@/core/app';
import { appEvents, EVENTS, getSessionSignal } from '@/core/events';
import { setContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { deleteDatabase, openDatabase } from '@/platform/database';
import { testDatabases } from '@/platform/database/testing';
import { storageRights } from '@/platform/storage';
import { MessageRepository } from '../messages/MessageRepository';
import { resetMigrationFlag } from '../migration/kvMigration';
import { SyncService } from '../sync/SyncService';
import { closeDatabase, getDatabase, getFirst, isDatabaseInitialized } from './connection';
import { DatabaseInitializer } from './DatabaseInitializer';
import { forgetOwner } from './owner';
import { resetDatabase_INTERNAL } from './resetDatabase';
import { shouldUseDatabase } from './shouldUseDatabase';

const mockTab = { isHeld: true, tellChange: () => undefined as void };
jest.mock('@/platform/tab-lock', () => ({
  createTabLock: () => ({
    acquire: async () => mockTab.isHeld,
    takeOver: async () => undefined,
    isHeld: () => mockTab.isHeld,
    subscribe: (listener: () => void) => {
      mockTab.tellChange = listener;
      return () => undefined;
    },
  }),
}));
jest.mock('../sync/SyncService', () => ({ SyncService: { start: jest.fn(), stop: jest.fn() } }));

const NAME = 'tascal_drizzle.db';
const settle = (ms = 0) => jest.advanceTimersByTimeAsync(ms);
let initializer: DatabaseInitializer;
let stop: () => void;
let copied: jest.Mock;

beforeEach(async () => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  mockTab.isHeld = true;
  await closeDatabase();
  await deleteDatabase(NAME);
  resetMigrationFlag();
  setContacts(() => [{ id: 'chat', name: 'Role' }]);
  const old = [{ id: 'old', role: 'user', content: 'from earlier', createdAt: 5 }];
  SyncStorage.setItem('chat:chat', JSON.stringify(old));
  copied = jest.fn();
  appEvents.on(EVENTS.KV_MIGRATION_COMPLETED, copied);
  initializer = new DatabaseInitializer();
  stop = initializer.start();
});
afterEach(() => {
  testDatabases.beforeStatement = null;
  stop();
  appEvents.removeAllListeners();
  jest.useRealTimers();
});

it('puts the database into service once, when the contacts are there', async () => {
  await settle(5000);
  expect(shouldUseDatabase('chat')).toBe(false);

  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  appEvents.emit(EVENTS.DATABASE_REINIT);
  await settle();
  appEvents.emit(EVENTS.DATABASE_REINIT);
  await settle();
  expect(shouldUseDatabase('chat')).toBe(true);
  expect(shouldUseDatabase('official-assistant')).toBe(false);
  expect(initializer.getStatus()).toMatchObject({ isInitialized: true, isMigrating: false });
  expect(SyncService.start).toHaveBeenCalledTimes(1);
  expect(copied).toHaveBeenCalledTimes(1);
  expect(await MessageRepository.getAllMessages('chat')).toMatchObject([
    { content: 'from earlier' },
  ]);
});

it('has the chats of a signed-in user at once, while the server is still to answer', async () => {
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await settle();
  // The app is started again.
  stop();
  await closeDatabase();
  SyncStorage.setItem(API_STORAGES.ACCESS_TOKEN, 'token');
  stop = new DatabaseInitializer().start();
  await settle();
  SyncStorage.removeItem(API_STORAGES.ACCESS_TOKEN);
  expect(shouldUseDatabase('chat')).toBe(true);
});

it('tries a passing failure again and keeps what is in the file', async () => {
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await settle();
  await closeDatabase();

  let left = 2;
  testDatabases.beforeStatement = (sql) => {
    if (sql === 'PRAGMA quick_check;' && left-- > 0) throw new Error('disk I/O error');
  };
  appEvents.emit(EVENTS.DATABASE_REINIT);
  await settle(1900);
  expect(isDatabaseInitialized()).toBe(false);
  await settle(200);
  expect(isDatabaseInitialized()).toBe(true);
  expect(await MessageRepository.getCount('chat')).toBe(1);
});

it('gives up after three failures, and then makes one attempt for each call', async () => {
  let attempts = 0;
  testDatabases.beforeStatement = (sql) => {
    if (sql !== 'PRAGMA quick_check;') return;
    attempts += 1;
    throw new Error('database is locked');
  };
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await settle(10_000);
  expect(attempts).toBe(3);
  expect(initializer.getStatus().error?.message).toBe('database is locked');
  appEvents.emit(EVENTS.DATABASE_REINIT);
  await settle(10_000);
  expect(attempts).toBe(4);
});

describe('a damaged file', () => {
  let folder: string;
  beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'ombrin-'));
    testDatabases.folder = folder;
  });
  afterEach(async () => {
    await closeDatabase();
    testDatabases.folder = null;
    rmSync(folder, { recursive: true });
  });

  const start = async () => {
    appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
    await settle();
    expect(isDatabaseInitialized()).toBe(true);
  };
  const hide = async () => {
    const state = jest.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
    document.dispatchEvent(new Event('visibilitychange'));
    state.mockRestore();
    await settle(60_000);
  };

  it('is made anew, and the old chats are copied into it again', async () => {
    writeFileSync(join(folder, NAME), 'This is no database. '.repeat(100));
    SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
    await start();
    expect(await MessageRepository.getCount('chat')).toBe(1);
  });

  it('is mended when only an index is damaged, as soon as nobody looks', async () => {
    await start();
    await closeDatabase();
    const other = new BetterSqlite(join(folder, NAME));
    other.unsafeMode();
    other.pragma('writable_schema = ON');
    other.exec(`UPDATE sqlite_master SET sql = replace(sql, '(sync_status)', '(content)')
      WHERE name = 'idx_sync_status'`);
    other.close();

    appEvents.emit(EVENTS.LOGOUT);
    await start();
    const check = () => getFirst('PRAGMA integrity_check');
    expect(await check()).not.toEqual({ integrity_check: 'ok' });
    await hide();
    expect(await check()).toEqual({ integrity_check: 'ok' });
    expect(await MessageRepository.getCount('chat')).toBe(1);
  });

  it('gives back what the server does not have, when it is found late', async () => {
    SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'user');
    await start();
    const unsent = { id: 'new', role: 'user', content: 'written since', createdAt: 9 } as const;
    await MessageRepository.insert('chat', unsent);
    await MessageRepository.insert('chat', { ...unsent, id: 'sent', syncStatus: 'synced' });
    testDatabases.beforeStatement = (sql) => {
      if (sql === 'PRAGMA integrity_check;') throw new Error('database disk image is malformed');
    };
    await hide();
    expect(isDatabaseInitialized()).toBe(true);
    expect(await MessageRepository.getAllMessages('chat')).toMatchObject([
      { content: 'from earlier' },
      { content: 'written since', syncStatus: 'pending' },
    ]);
  });

  it('that cannot be replaced is told, and replaced when it can be', async () => {
    await start();
    testDatabases.beforeStatement = (sql) => {
      if (sql === 'PRAGMA integrity_check;') throw new Error('database disk image is malformed');
      if (sql.startsWith('SELECT 1 FROM sqlite_master')) throw new Error('disk I/O error');
    };
    await hide();
    await settle(10_000);
    expect(initializer.getStatus()).toMatchObject({
      isInitialized: false,
      error: { message: 'disk I/O error' },
    });
    testDatabases.beforeStatement = null;
    appEvents.emit(EVENTS.DATABASE_REINIT);
    await settle(1000);
    expect(initializer.getStatus()).toMatchObject({ isInitialized: true, error: null });
    expect(await MessageRepository.getCount('chat')).toBe(1);
  });
});

it('refuses the file of a newer version at once and leaves it alone', async () => {
  const newer = await openDatabase(NAME);
  await newer.execute(`CREATE TABLE __drizzle_migrations (id, hash, created_at);
    INSERT INTO __drizzle_migrations VALUES (null, '', 9999999999999);
    CREATE TABLE messages (from_the_future);`);
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await settle();
  expect(initializer.getStatus().error?.message).toContain('newer version of the app');
  expect(isDatabaseInitialized()).toBe(false);
  expect(await newer.all('SELECT from_the_future FROM messages')).toEqual([]);
});

it('drops an attempt when the session ends meanwhile', async () => {
  testDatabases.beforeStatement = (sql) => {
    if (!sql.includes('idx_chat_user_created')) return;
    testDatabases.beforeStatement = null;
    appEvents.emit(EVENTS.LOGOUT);
    void resetDatabase_INTERNAL();
  };
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await settle(5000);
  expect(isDatabaseInitialized()).toBe(false);
  expect(SyncService.start).not.toHaveBeenCalled();

  appEvents.emit(EVENTS.DATABASE_REINIT);
  await settle();
  expect(isDatabaseInitialized()).toBe(true);
});

it.each([
  ['a crash brought back another user than that of the messages', false],
  ['a phone has lost its key-value store, and somebody else signs in', true],
])('begins with an empty file when %s', async (_, isStoreLost) => {
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'ben');
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await settle();
  const unsent = { id: 'secret', role: 'user', content: 'of Ben', createdAt: 9 } as const;
  await MessageRepository.insert('chat', unsent);
  const restart = async (userId: string) => {
    stop();
    await closeDatabase();
    if (isStoreLost) await forgetOwner();
    SyncStorage.setItem(STORAGE_KEYS.USER_ID, userId);
    initializer = new DatabaseInitializer();
    stop = initializer.start();
    appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
    await settle(5000);
    expect(isDatabaseInitialized()).toBe(true);
  };

  await restart('anna');
  expect(await MessageRepository.getAllMessages('chat')).toMatchObject([
    { content: 'from earlier' },
  ]);
  await restart('ben');
  expect(await MessageRepository.getById('secret')).toMatchObject({ content: 'of Ben' });
  SyncStorage.removeItem(STORAGE_KEYS.USER_ID);
});

describe('a tab without the chats', () => {
  afterEach(() => {
    storageRights.canWrite = true;
  });

  it('ends its work when another one takes them, and does not begin again', async () => {
    SyncStorage.setItem('accessToken', 'of the user');
    appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
    await settle();
    const session = getSessionSignal();
    const database = await getDatabase();
    mockTab.isHeld = false;
    mockTab.tellChange();
    await settle();
    expect(initializer.getStatus()).toMatchObject({ isInitialized: false, isOpenElsewhere: true });
    expect(SyncService.stop).toHaveBeenCalled();
    await expect(database.first('SELECT 1')).rejects.toMatchObject({ failure: 'closed' });
    await expect(getDatabase()).rejects.toThrow('another tab');
    expect([session.aborted, apiClient.getToken()]).toEqual([true, null]);
    setContacts(() => []);
    expect(SyncStorage.getItem('contacts')).toContain('Role');

    mockTab.isHeld = true;
    appEvents.emit(EVENTS.DATABASE_REINIT);
    await settle(5000);
    expect(initializer.getStatus()).toMatchObject({ isInitialized: false, isOpenElsewhere: true });
  });

  it('leaves them where they are', async () => {
    mockTab.isHeld = false;
    appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
    await settle(5000);
    expect(initializer.getStatus()).toMatchObject({ isOpenElsewhere: true, error: null });
  });
});
