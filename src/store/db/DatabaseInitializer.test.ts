import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import BetterSqlite from 'better-sqlite3';
import { apiClient } from '@/core/api';
import { API_STORAGES } from '@/core/app';
import { appEvents, EVENTS, getSessionSignal } from '@/core/events';
import {
  atomStore,
  isAppOpenInOtherBrowserTabAtom,
  setContacts,
  STORAGE_KEYS,
  SyncStorage,
} from '@/core/state';
import type { LocalMessage } from '@/model';
import { deleteDatabase, openDatabase } from '@/platform/database';
import { testDatabaseSettings } from '@/platform/database/testing';
import { durableStore } from '@/platform/durable-storage';
import { storageAccess } from '@/platform/storage';
import { toast } from '@/platform/toast';
import { MessageRepository } from '../messages/MessageRepository';
import { resetMigrationFlag } from '../migration/legacyCopyState';
import { SyncService } from '../sync/SyncService';
import { closeDatabase, getDatabase, isDatabaseInitialized } from './connection';
import { DatabaseInitializer } from './DatabaseInitializer';
import { clearDatabaseOwnerId } from './databaseOwner';
import { resetDatabase_INTERNAL } from './resetDatabase';
import { getFirst } from './runSql';
import { shouldUseDatabase } from './shouldUseDatabase';

const mockTabLock = {
  isHeld: true,
  takeOver: async () => undefined as void,
  notifyListener: () => undefined as void,
};
jest.mock('@/platform/tab-lock', () => ({
  createLockBetweenBrowserTabs: () => ({
    acquire: async () => mockTabLock.isHeld,
    takeOver: () => mockTabLock.takeOver(),
    isHeld: () => mockTabLock.isHeld,
    subscribe: (listener: () => void) => {
      mockTabLock.notifyListener = listener;
      return () => undefined;
    },
  }),
}));
jest.mock('../sync/SyncService', () => ({ SyncService: { start: jest.fn(), stop: jest.fn() } }));

const NAME = 'tascal_drizzle.db';
const advance = (ms = 0) => jest.advanceTimersByTimeAsync(ms);
let initializer: DatabaseInitializer;
const getState = () => atomStore.get(initializer.stateAtom);
let stop: () => void;
let onMigrated: jest.Mock;

beforeEach(async () => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  mockTabLock.isHeld = true;
  await closeDatabase();
  await deleteDatabase(NAME);
  resetMigrationFlag();
  setContacts(() => [{ id: 'chat', name: 'Role' }]);
  const legacyChat = [{ id: 'old', role: 'user', content: 'from earlier', createdAt: 5 }];
  SyncStorage.setItem('chat:chat', JSON.stringify(legacyChat));
  onMigrated = jest.fn();
  appEvents.on(EVENTS.KV_MIGRATION_COMPLETED, onMigrated);
  initializer = new DatabaseInitializer();
  stop = initializer.start();
});
afterEach(() => {
  testDatabaseSettings.beforeStatement = null;
  stop();
  appEvents.removeAllListeners();
  jest.useRealTimers();
});

it('initializes the database once, when the contacts are loaded', async () => {
  await advance(5000);
  expect(shouldUseDatabase('chat')).toBe(false);

  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  appEvents.emit(EVENTS.DATABASE_REINIT);
  await advance();
  appEvents.emit(EVENTS.DATABASE_REINIT);
  await advance();
  expect(shouldUseDatabase('chat')).toBe(true);
  expect(shouldUseDatabase('official-assistant')).toBe(false);
  expect(getState()).toMatchObject({
    kind: 'open',
    migrationProgress: { status: 'completed', completedChats: 1 },
  });
  expect(SyncService.start).toHaveBeenCalledTimes(1);
  expect(onMigrated).toHaveBeenCalledTimes(1);
  expect(await MessageRepository.getAllMessages('chat')).toMatchObject([
    { content: 'from earlier' },
  ]);
});

it('opens the database of a signed-in user without waiting for the server', async () => {
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await advance();
  // Simulate a restart of the app.
  stop();
  await closeDatabase();
  SyncStorage.setItem(API_STORAGES.ACCESS_TOKEN, 'token');
  stop = new DatabaseInitializer().start();
  await advance();
  SyncStorage.removeItem(API_STORAGES.ACCESS_TOKEN);
  expect(shouldUseDatabase('chat')).toBe(true);
});

it('tries again after a temporary failure, and keeps the messages', async () => {
  expectLogs('quick_check error', 'Database initialization failed');
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await advance();
  await closeDatabase();

  let left = 2;
  testDatabaseSettings.beforeStatement = (sql) => {
    if (sql === 'PRAGMA quick_check;' && left-- > 0) throw new Error('disk I/O error');
  };
  appEvents.emit(EVENTS.DATABASE_REINIT);
  await advance(1900);
  expect(isDatabaseInitialized()).toBe(false);
  await advance(200);
  expect(isDatabaseInitialized()).toBe(true);
  expect(await MessageRepository.getCount('chat')).toBe(1);
});

it('gives up after three failures, then makes a single attempt per event', async () => {
  expectLogs('quick_check error', 'Database initialization failed', 'initDatabase', 'giving up');
  let attempts = 0;
  testDatabaseSettings.beforeStatement = (sql) => {
    if (sql !== 'PRAGMA quick_check;') return;
    attempts += 1;
    throw new Error('database is locked');
  };
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await advance(10_000);
  expect(attempts).toBe(3);
  expect(getState()).toMatchObject({ error: { message: 'database is locked' } });
  appEvents.emit(EVENTS.DATABASE_REINIT);
  await advance(10_000);
  expect(attempts).toBe(4);
});

it('opens after a full disk has prevented a repair, when the user tries again', async () => {
  expectLogs('quick_check error', 'Database initialization failed', 'initDatabase', 'giving up');
  testDatabaseSettings.beforeStatement = (sql) => {
    if (sql === 'PRAGMA quick_check;') throw new Error('database or disk is full');
  };
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await advance(10_000);
  jest.mocked(toast.error).mockClear();
  appEvents.emit(EVENTS.DATABASE_RETRY);
  await advance();
  expect(toast.error).toHaveBeenCalledWith(expect.any(String), { id: 'storage-full' });

  testDatabaseSettings.beforeStatement = null;
  appEvents.emit(EVENTS.DATABASE_RETRY);
  await advance();
  expect(isDatabaseInitialized()).toBe(true);
  expect(await MessageRepository.getCount('chat')).toBe(1);
});

describe('a damaged file', () => {
  let folder: string;
  beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'ombrin-'));
    testDatabaseSettings.folder = folder;
  });
  afterEach(async () => {
    await closeDatabase();
    testDatabaseSettings.folder = null;
    rmSync(folder, { recursive: true });
  });

  const start = async () => {
    appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
    await advance();
    expect(isDatabaseInitialized()).toBe(true);
  };
  const hideApp = async () => {
    const state = jest.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
    document.dispatchEvent(new Event('visibilitychange'));
    state.mockRestore();
    await advance(60_000);
  };

  it('is replaced, and the legacy chats are copied into the new one', async () => {
    expectLogs('enable WAL', 'enableWAL', 'quick_check', 'resetting database', 'integrityCheck');
    allowLogs('rebuild the indexes');
    writeFileSync(join(folder, NAME), 'This is no database. '.repeat(100));
    SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
    await start();
    expect(await MessageRepository.getCount('chat')).toBe(1);
  });

  it('is repaired while the app is hidden, if only an index is damaged', async () => {
    expectLogs('integrity_check failed', 'rebuild the indexes', 'could not be completed');
    await start();
    const sent = { id: 'sent', role: 'user', content: 'x', createdAt: 9, syncStatus: 'synced' };
    await MessageRepository.insert('chat', sent as LocalMessage);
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
    testDatabaseSettings.beforeStatement = (sql) => {
      if (sql === 'REINDEX;') throw new Error('database or disk is full');
    };
    await hideApp();
    expect(await MessageRepository.getCount('chat')).toBe(2);

    testDatabaseSettings.beforeStatement = null;
    appEvents.emit(EVENTS.LOGOUT);
    await start();
    await hideApp();
    expect(await check()).toEqual({ integrity_check: 'ok' });
    expect(await MessageRepository.getCount('chat')).toBe(2);
  });

  it('is replaced without losing unsent messages, if the damage is found later', async () => {
    expectLogs('integrity_check', 'resetting database');
    SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'user');
    await start();
    const unsent = { id: 'new', role: 'user', content: 'written since', createdAt: 9 } as const;
    await MessageRepository.insert('chat', unsent);
    await MessageRepository.insert('chat', { ...unsent, id: 'sent', syncStatus: 'synced' });
    testDatabaseSettings.beforeStatement = (sql) => {
      if (sql === 'PRAGMA integrity_check;') throw new Error('database disk image is malformed');
    };
    await hideApp();
    expect(isDatabaseInitialized()).toBe(true);
    expect(await MessageRepository.getAllMessages('chat')).toMatchObject([
      { content: 'from earlier' },
      { content: 'written since', syncStatus: 'pending' },
    ]);
  });

  it('is replaced after the next event, if the new file cannot be opened at first', async () => {
    expectLogs('integrity_check error', 'resetting database', 'integrityCheck', 'initDatabase');
    allowLogs('[DB]');
    await start();
    testDatabaseSettings.beforeStatement = (sql) => {
      if (sql === 'PRAGMA integrity_check;') throw new Error('database disk image is malformed');
      if (sql === 'PRAGMA quick_check;') throw new Error('disk I/O error');
    };
    await hideApp();
    await advance(10_000);
    expect(getState()).toMatchObject({ error: { message: 'disk I/O error' } });
    testDatabaseSettings.beforeStatement = null;
    appEvents.emit(EVENTS.DATABASE_REINIT);
    await advance(1000);
    expect(getState().kind).toBe('open');
    expect(await MessageRepository.getCount('chat')).toBe(1);
  });
});

it('rejects the file of a newer app version without changing it', async () => {
  expectLogs('written by a newer version of the app');
  const newer = await openDatabase(NAME);
  await newer.execute(`CREATE TABLE __drizzle_migrations (id, hash, created_at);
    INSERT INTO __drizzle_migrations VALUES (null, '', 9999999999999);
    CREATE TABLE messages (from_the_future);`);
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await advance();
  expect(getState()).toMatchObject({
    error: { message: expect.stringContaining('newer version of the app') },
  });
  expect(isDatabaseInitialized()).toBe(false);
  expect(await newer.all('SELECT from_the_future FROM messages')).toEqual([]);
});

it('cancels the initialization when the session ends', async () => {
  testDatabaseSettings.beforeStatement = (sql) => {
    if (!sql.includes('idx_chat_user_created')) return;
    testDatabaseSettings.beforeStatement = null;
    appEvents.emit(EVENTS.LOGOUT);
    void resetDatabase_INTERNAL();
  };
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await advance(5000);
  expect(isDatabaseInitialized()).toBe(false);
  expect(SyncService.start).not.toHaveBeenCalled();

  appEvents.emit(EVENTS.DATABASE_REINIT);
  await advance();
  expect(isDatabaseInitialized()).toBe(true);
});

it.each([
  ['a browser crash has restored the id of another user', 'stored'],
  ['a phone has lost its key-value store, and another user signs in', 'lost'],
  ['another user signs in, and the record of the owner cannot be read', 'unreadable'],
  ['another user signs in, the record is lost, and the database is damaged', 'lostAndDamaged'],
])('does not show the messages of another user after %s', async (_, ownerRecord) => {
  if (ownerRecord === 'unreadable') allowLogs('readOwner');
  if (ownerRecord === 'lostAndDamaged') {
    allowLogs('_check error', '_check failed', 'resetting database', 'integrityCheck');
  }
  const { get } = durableStore;
  const readValue = jest.spyOn(durableStore, 'get').mockImplementation(async (key) => {
    if (ownerRecord === 'unreadable' && key === 'messages_owner') throw new Error('broken');
    return get(key);
  });
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'ben');
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await advance();
  const unsent = { id: 'secret', role: 'user', content: 'of Ben', createdAt: 9 } as const;
  await MessageRepository.insert('chat', unsent);
  const restart = async (userId: string) => {
    stop();
    await closeDatabase();
    if (ownerRecord.startsWith('lost')) await clearDatabaseOwnerId();
    // For `lostAndDamaged`, both checks of the old file fail: before and after the index repair.
    let failureCount = ownerRecord === 'lostAndDamaged' ? 2 : 0;
    testDatabaseSettings.beforeStatement = (sql) => {
      if (!/quick_check|integrity_check/.test(sql) || failureCount === 0) return;
      failureCount -= 1;
      throw new Error('database disk image is malformed');
    };
    SyncStorage.setItem(STORAGE_KEYS.USER_ID, userId);
    initializer = new DatabaseInitializer();
    stop = initializer.start();
    appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
    await advance(5000);
    expect(isDatabaseInitialized()).toBe(true);
  };

  await restart('anna');
  expect(await MessageRepository.getAllMessages('chat')).toMatchObject([
    { content: 'from earlier' },
  ]);
  await restart('ben');
  expect(await MessageRepository.getById('secret')).toMatchObject({ content: 'of Ben' });
  readValue.mockRestore();
  SyncStorage.removeItem(STORAGE_KEYS.USER_ID);
});

it('does not open the messages of another user if they cannot be deleted', async () => {
  expectLogs('Failed to replace the old database', 'readOwner', 'initialization failed');
  allowLogs('initDatabase', 'giving up');
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'ben');
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await advance();
  stop();
  await closeDatabase();

  SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'anna');
  const readOwner = jest.spyOn(durableStore, 'get').mockRejectedValue(new Error('broken'));
  jest.spyOn(mockTabLock, 'takeOver').mockRejectedValue(new Error('broken'));
  initializer = new DatabaseInitializer();
  stop = initializer.start();
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await advance(5000);
  expect(isDatabaseInitialized()).toBe(false);
  readOwner.mockRestore();
  jest.mocked(mockTabLock.takeOver).mockRestore();
  SyncStorage.removeItem(STORAGE_KEYS.USER_ID);
});

describe('a browser tab without the lock', () => {
  const isOpenInOtherTab = () => atomStore.get(isAppOpenInOtherBrowserTabAtom);
  afterEach(() => {
    storageAccess.canWrite = true;
    atomStore.set(isAppOpenInOtherBrowserTabAtom, false);
  });

  it('ends its work when another tab takes the lock, and does not start again', async () => {
    SyncStorage.setItem('accessToken', 'of the user');
    appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
    await advance();
    const session = getSessionSignal();
    const database = await getDatabase();
    mockTabLock.isHeld = false;
    mockTabLock.notifyListener();
    await advance();
    expect([getState().kind, isOpenInOtherTab()]).toEqual(['closed', true]);
    expect(SyncService.stop).toHaveBeenCalled();
    await expect(database.first('SELECT 1')).rejects.toMatchObject({ failure: 'closed' });
    await expect(getDatabase()).rejects.toThrow('another tab');
    expect([session.aborted, apiClient.getToken()]).toEqual([true, null]);
    setContacts(() => []);
    expect(SyncStorage.getItem('contacts')).toContain('Role');

    mockTabLock.isHeld = true;
    appEvents.emit(EVENTS.DATABASE_REINIT);
    await advance(5000);
    expect([getState().kind, isOpenInOtherTab()]).toEqual(['closed', true]);
  });

  it('does not open the database', async () => {
    mockTabLock.isHeld = false;
    appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
    await advance(5000);
    expect([getState().kind, isOpenInOtherTab()]).toEqual(['closed', true]);
  });
});
