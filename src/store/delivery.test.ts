/** @jest-environment node */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { apiClient } from '@/core/api';
import { abortAllRunningTasksOfSession, appEvents, EVENTS } from '@/core/events';
import { setContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { testDatabaseSettings } from '@/platform/database/testing';
import { startBackend, type RunningBackend, type SimulatedFault } from '../../backend';
import { resetDatabase_INTERNAL } from './db';
import { closeDatabase } from './db/connection';
import { DatabaseInitializer } from './db/DatabaseInitializer';
import { MessageRepository } from './messages';
import { resetMigrationFlag } from './migration';
import {
  batchImportMessages,
  getChatMessages,
  SyncService,
  type FetchedBackendMessage,
} from './sync';
import { createUserTextMessage } from './sync/testing';

jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));
jest.mock('@/platform/network', () => ({
  isConnected: async () => true,
  subscribeToConnectionChanges: () => () => undefined,
}));
jest.mock('@/platform/tab-lock', () => jest.requireActual('@/platform/tab-lock/index.native'));
jest.mock('@/core/i18n/setWebPageLanguage', () => ({ setWebPageLanguage: () => undefined }));
jest.mock('@/platform/lazy-import', () => ({
  importCodeChunkWithRetry: (read: () => unknown) => read(),
}));
jest.mock('./db/runWhenAppHidden', () => ({ runWhenAppHidden: () => () => undefined }));

/* Tests the whole message store, with a database file and the local backend. */

const UPLOADS = '/v1/chat/sync/messages/batch-import';
const codes = new Map<string, string>();
const folder = mkdtempSync(join(tmpdir(), 'ombrin-delivery-'));
let backend: RunningBackend;
let cids: string[];
let stop: () => void;

beforeAll(async () => {
  jest.useFakeTimers({
    doNotFake: [
      'nextTick',
      'queueMicrotask',
      'setImmediate',
      'clearImmediate',
      'hrtime',
      'performance',
    ],
  });
  backend = await startBackend({
    port: 0,
    dataDir: join(folder, 'backend'),
    quiet: true,
    testing: true,
    printCode: (address, code) => codes.set(address, code),
  });
  apiClient.setEnv(backend.url);
  testDatabaseSettings.folder = folder;
  stop = new DatabaseInitializer().start();
});
afterAll(async () => {
  stop();
  await closeDatabase();
  await backend.close();
  rmSync(folder, { recursive: true });
});

async function signIn(name: string): Promise<void> {
  const email = `${name}@example.com`;
  await apiClient.post('/v1/auth/loginOrSignup/email/get', { email });
  const { profile } = await apiClient.post<{ profile: { uid: string } }>(
    '/v1/auth/loginOrSignup/email/verify',
    { email, code: codes.get(email) },
  );
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, profile.uid);
  const { results } = await batchImportMessages();
  cids = results.map(({ cid }) => cid);
  setContacts(() =>
    results.map(({ botId, cid }, i) => ({ id: `chat${i}`, name: '', serverId: botId, cid })),
  );
  appEvents.emit(EVENTS.DATABASE_REINIT);
  await advanceMinutes(0.1);
}

/** Signs out as the app does, with the same steps in the same order. */
async function signOut(): Promise<void> {
  abortAllRunningTasksOfSession();
  SyncStorage.removeItem(STORAGE_KEYS.USER_ID);
  setContacts(() => []);
  resetMigrationFlag();
  appEvents.emit(EVENTS.LOGOUT);
  await resetDatabase_INTERNAL();
  apiClient.clearToken();
}

/**
 * Advances the mocked time in small steps. After each step, waits for the backend, which runs in
 * real time.
 */
async function advanceMinutes(count: number): Promise<void> {
  for (let seconds = 0; seconds < count * 60; seconds += 5) {
    await jest.advanceTimersByTimeAsync(5000);
    do await new Promise(setImmediate);
    while (SyncService.getStatus() === 'syncing');
  }
}

const setFault = async (fault: Omit<SimulatedFault, 'path'> | null) => {
  await apiClient.delete('/testing/faults');
  if (fault) await apiClient.post('/testing/faults', { path: UPLOADS, times: 0, ...fault });
};

const write = (chat: number, ids: string[]) =>
  MessageRepository.insertBatch(
    `chat${chat}`,
    ids.map((id, i) => createUserTextMessage(id, { createdAt: Date.now() + i })),
  );

const createIds = (name: string, count: number) =>
  Array.from({ length: count }, (_, i) => name + i);

/** Fetches the user's messages in a chat from the server. */
async function readServer(chat: number): Promise<FetchedBackendMessage[]> {
  const messages: FetchedBackendMessage[] = [];
  let loadMoreKey: string | undefined;
  do {
    const page = await getChatMessages(cids[chat]!, { loadMoreKey, limit: 50 });
    messages.push(...page.messages);
    loadMoreKey = page.hasMore ? page.loadMoreKey : undefined;
  } while (loadMoreKey);
  return messages.filter(({ senderType }) => senderType === 'USER');
}

const readServerIds = async (chat: number) =>
  (await readServer(chat)).map(({ clientMessageId }) => clientMessageId).sort();

it('uploads each message once after an hour of failures', async () => {
  expectLogs('[SyncService] syncPendingMessages: Error [AxiosError]');
  await signIn('anna');
  await setFault({ status: 503 });
  await write(0, createIds('a', 130));
  await advanceMinutes(20);
  await setFault({ loseAnswer: true });
  await write(1, createIds('b', 70));
  await advanceMinutes(20);
  await MessageRepository.updateContent('a7', 'edited meanwhile');
  await setFault({ status: 500 });
  await advanceMinutes(20);
  expect(await MessageRepository.getPendingCount()).toBe(200);

  await setFault(null);
  await advanceMinutes(10);
  expect(await MessageRepository.getPendingCount()).toBe(0);
  expect(await MessageRepository.getFailedMessages()).toEqual([]);
  expect(await readServerIds(0)).toEqual(createIds('a', 130).sort());
  expect(await readServerIds(1)).toEqual(createIds('b', 70).sort());
  const edited = (await readServer(0)).find(({ clientMessageId }) => clientMessageId === 'a7');
  expect(edited?.content).toEqual({ type: 'text', content: 'edited meanwhile' });
}, 60_000);

it('restores unsent messages when their user signs in again', async () => {
  await setFault({ status: 503 });
  await write(0, ['unsent']);
  // The sign-out must save the unsent messages even if the database is not open.
  await closeDatabase();
  await signOut();

  await setFault(null);
  await signIn('ben');
  await advanceMinutes(2);
  expect(await MessageRepository.getAllChatIds()).toEqual([]);
  await signOut();

  await signIn('anna');
  expect(await MessageRepository.getById('unsent')).toMatchObject({ content: 'words of unsent' });
  await advanceMinutes(2);
  expect(await readServerIds(0)).toContain('unsent');
  expect(await MessageRepository.getPendingCount()).toBe(0);
}, 60_000);
