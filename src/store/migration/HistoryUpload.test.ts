import { apiClient } from '@/core/api';
import { setContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { testDatabaseSettings } from '@/platform/database/testing';
import { MessageRepository } from '../messages/MessageRepository';
import { createUserTextMessage, FakeChatServer, signInTestUser } from '../sync/testing';
import { HistoryUpload } from './HistoryUpload';
import { getMigrationProgress } from './historyUploadProgress';
import { initMigration, markCurrentFailed, moveToNextChat } from './historyUploadQueue';
import { getMigrationState } from './historyUploadState';
import { migrateFromKVStore } from './keyValueMigration';
import { resetMigrationFlag } from './legacyCopyState';

jest.mock('@/platform/toast', () => ({}));
jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));

let server: FakeChatServer;
let migration: HistoryUpload;
let detach: () => void;

beforeEach(async () => {
  localStorage.clear();
  server = new FakeChatServer();
  Object.assign(apiClient, server.client);
  await signInTestUser({ chatIds: ['official-assistant', 'a', 'b'] });
  SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
  jest.useFakeTimers();
  migration = new HistoryUpload();
  detach = migration.attach();
});

afterEach(() => {
  detach();
  jest.useRealTimers();
});

const store = (chatId: string, count: number) =>
  MessageRepository.insertBatch(
    chatId,
    Array.from({ length: count }, (_, i) =>
      createUserTextMessage(`${chatId}${i}`, { createdAt: i + 1 }),
    ),
  );

const seconds = (count: number) => jest.advanceTimersByTimeAsync(count * 1000);
const setNetwork = (event: 'online' | 'offline') => window.dispatchEvent(new Event(event));

it('uploads one chat after another, and reports to the server when all are done', async () => {
  await store('a', 120);
  await store('b', 10);
  setContacts((contacts) => [...contacts, { id: 'unbound', name: 'unbound' }]);
  const seen = jest.fn();
  migration.subscribe(seen);
  migration.startMigration();
  await seconds(1.2);
  expect(migration.getSnapshot().state.chatProgress.a).toMatchObject({
    status: 'syncing',
    syncedCount: 100,
    totalCount: 120,
  });
  await seconds(5);
  expect(server.arrivedIds).toHaveLength(130);
  expect(server.countRequests('mark-imported')).toBe(1);
  expect(getMigrationState()).toMatchObject({
    status: 'completed',
    completedChatIds: ['a', 'b', 'unbound'],
  });
  expect(seen).toHaveBeenCalled();
});

it('continues after a network failure, and completes no chat before', async () => {
  expectLogs('[SyncService] syncPendingMessages: AxiosError: Network Error');
  await store('a', 60);
  await store('b', 60);
  server.getFault = () => 'down';
  migration.startMigration();
  await seconds(3600);
  expect(server.requests.length).toBeLessThanOrEqual(121);
  expect(getMigrationState()).toMatchObject({ completedChatIds: [], failedChatIds: [] });
  expect(await MessageRepository.getPendingCount()).toBe(120);

  server.getFault = () => null;
  await seconds(60);
  expect(server.arrivedIds).toHaveLength(120);
  expect(server.countRequests('mark-imported')).toBe(1);
});

it('completes a chat whose remaining messages cannot be uploaded', async () => {
  await MessageRepository.insert('a', createUserTextMessage('mute', { role: 'assistant' }));
  await store('b', 1);
  migration.startMigration();
  await seconds(5);
  expect(server.arrivedIds).toEqual(['b0']);
  expect(getMigrationState().status).toBe('completed');
});

it('pauses while offline, and when it is detached', async () => {
  await store('a', 60);
  setNetwork('offline');
  migration.startMigration();
  await seconds(5);
  expect(getMigrationState().status).toBe('paused');
  setNetwork('online');
  expect(getMigrationState().status).toBe('running');
  detach();
  expect(getMigrationState().status).toBe('paused');
});

it('stays paused when a batch ends after the upload was stopped', async () => {
  expectLogs('[SyncService] syncPendingMessages: AxiosError: Network Error');
  await store('a', 1);
  server.getFault = () => {
    detach();
    return 'down';
  };
  migration.startMigration();
  await seconds(60);
  // The sync service skips its regular uploads as long as the status is "running".
  expect(getMigrationState().status).toBe('paused');
  // After `detach`, `resume` has no effect.
  migration.resume();
  expect(getMigrationState().status).toBe('paused');
});

it('stays paused if a batch fails before or after the pause', async () => {
  expectLogs('[SyncService] syncPendingMessages: AxiosError: Network Error');
  await store('a', 1);
  server.getFault = () => {
    migration.pause();
    return 'down';
  };
  migration.startMigration();
  await seconds(60);
  expect(server.requests).toHaveLength(1);

  server.getFault = () => 'down';
  migration.resume();
  await seconds(1);
  migration.pause();
  await seconds(60);
  expect(server.requests).toHaveLength(2);
  expect(getMigrationState().status).toBe('paused');
});

it('stays paused when the last batch of a chat ends after the pause', async () => {
  migration.startMigration();
  jest.advanceTimersByTime(500);
  migration.pause();
  await seconds(5);
  expect(getMigrationState().status).toBe('paused');
  migration.resume();
  await seconds(5);
  expect(getMigrationState().status).toBe('completed');
});

it('uploads the other chats if the old messages of one chat cannot be copied', async () => {
  expectLogs('[Migration] Migration failed');
  SyncStorage.setItem('chat:a', '[{"role":"user","content":"old"}]');
  resetMigrationFlag();
  testDatabaseSettings.beforeStatement = (sql) => {
    if (sql.includes('INTO messages')) throw new Error('disk I/O error');
  };
  await expect(migrateFromKVStore()).rejects.toThrow('disk I/O error');
  testDatabaseSettings.beforeStatement = null;

  await store('b', 1);
  migration.startMigration();
  await seconds(1);
  // The sync service skips its regular uploads as long as the status is "running".
  expect(getMigrationState().status).toBe('paused');
  await seconds(120);
  expect(server.arrivedIds).toEqual(['b0']);
  expect(getMigrationState().completedChatIds).toEqual(['b']);
});

it('keeps the progress of a running migration when it starts again', () => {
  initMigration(['a', 'b', 'c']);
  markCurrentFailed();
  expect(initMigration(['a', 'b', 'c', 'd'])).toMatchObject({
    status: 'running',
    currentChatId: 'b',
    pendingChatIds: ['c', 'a'],
    failedChatIds: ['a'],
  });
  moveToNextChat();
  expect(getMigrationProgress()).toEqual({ percent: 33, completedChats: 1, totalChats: 3 });
});
