/** @jest-environment node */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { apiClient } from '@/core/api';
import { abortSession, appEvents, EVENTS } from '@/core/events';
import { setContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { testDatabases } from '@/platform/database/testing';
import { startBackend, type Fault, type RunningBackend } from '../../backend';
import { resetDatabase_INTERNAL } from './db';
import { closeDatabase } from './db/connection';
import { DatabaseInitializer } from './db/DatabaseInitializer';
import { MessageRepository } from './messages';
import { resetMigrationFlag } from './migration';
import { batchImportMessages, getChatMessages, SyncService, type ServerMessage } from './sync';
import { userText } from './sync/testing';

jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));
jest.mock('@/platform/network', () => ({
  isConnected: async () => true,
  subscribeNetwork: () => () => undefined,
}));
jest.mock('@/platform/tab-lock', () => jest.requireActual('@/platform/tab-lock/index.native'));
jest.mock('@/core/i18n/applyPageLanguage', () => ({ applyPageLanguage: () => undefined }));
jest.mock('@/platform/pieces', () => ({ loadPiece: (read: () => unknown) => read() }));
jest.mock('./db/onceHidden', () => ({ onceHidden: () => () => undefined }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));

/* The store as it runs in the app, with a file on the disk and the local backend behind it. */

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
  testDatabases.folder = folder;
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
  await minutes(0.1);
}

/** What the end of a session does to the messages, in its order. */
async function signOut(): Promise<void> {
  abortSession();
  SyncStorage.removeItem(STORAGE_KEYS.USER_ID);
  setContacts(() => []);
  resetMigrationFlag();
  appEvents.emit(EVENTS.LOGOUT);
  await resetDatabase_INTERNAL();
  apiClient.clearToken();
}

/** Lets the app work for that long; the backend answers in real time. */
async function minutes(count: number): Promise<void> {
  for (let seconds = 0; seconds < count * 60; seconds += 5) {
    await jest.advanceTimersByTimeAsync(5000);
    do await new Promise(setImmediate);
    while (SyncService.getStatus() === 'syncing');
  }
}

const setFault = async (fault: Omit<Fault, 'path'> | null) => {
  await apiClient.delete('/testing/faults');
  if (fault) await apiClient.post('/testing/faults', { path: UPLOADS, times: 0, ...fault });
};

const write = (chat: number, ids: string[]) =>
  MessageRepository.insertBatch(
    `chat${chat}`,
    ids.map((id, i) => userText(id, { createdAt: Date.now() + i })),
  );

const idsOf = (name: string, count: number) => Array.from({ length: count }, (_, i) => name + i);

/** What the server has of the user's words in a chat. */
async function readServer(chat: number): Promise<ServerMessage[]> {
  const messages: ServerMessage[] = [];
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

it('brings everything over once after an hour of failures', async () => {
  await signIn('anna');
  await setFault({ status: 503 });
  await write(0, idsOf('a', 130));
  await minutes(20);
  await setFault({ loseAnswer: true });
  await write(1, idsOf('b', 70));
  await minutes(20);
  await MessageRepository.updateContent('a7', 'edited meanwhile');
  await setFault({ status: 500 });
  await minutes(20);
  expect(await MessageRepository.getPendingCount()).toBe(200);

  await setFault(null);
  await minutes(10);
  expect(await MessageRepository.getPendingCount()).toBe(0);
  expect(await MessageRepository.getFailedMessages()).toEqual([]);
  expect(await readServerIds(0)).toEqual(idsOf('a', 130).sort());
  expect(await readServerIds(1)).toEqual(idsOf('b', 70).sort());
  const edited = (await readServer(0)).find(({ clientMessageId }) => clientMessageId === 'a7');
  expect(edited?.content).toEqual({ type: 'text', content: 'edited meanwhile' });
}, 60_000);

it('gives the unsent messages back to their user at the next sign-in', async () => {
  await setFault({ status: 503 });
  await write(0, ['unsent']);
  // A session may turn out to have ended before the database is needed.
  await closeDatabase();
  await signOut();

  await setFault(null);
  await signIn('ben');
  await minutes(2);
  expect(await MessageRepository.getAllChatIds()).toEqual([]);
  await signOut();

  await signIn('anna');
  expect(await MessageRepository.getById('unsent')).toMatchObject({ content: 'words of unsent' });
  await minutes(2);
  expect(await readServerIds(0)).toContain('unsent');
  expect(await MessageRepository.getPendingCount()).toBe(0);
}, 60_000);
