import { apiClient } from '@/core/api';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { setContacts, SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import { MessageRepository } from '../messages/MessageRepository';
import { SyncServiceImpl } from './SyncService';
import { createContact, createUserTextMessage, FakeChatServer, signInTestUser } from './testing';

jest.mock('@/platform/toast', () => ({}));
jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));

let server: FakeChatServer;
let service: SyncServiceImpl;

beforeEach(async () => {
  localStorage.clear();
  server = new FakeChatServer();
  Object.assign(apiClient, server.client);
  service = new SyncServiceImpl({ chatSyncInterval: 0 });
  await signInTestUser({ chatIds: ['chat', 'other'] });
});

const store = (messages: LocalMessage[], chatId = 'chat') =>
  MessageRepository.insertBatch(chatId, messages);

const texts = (count: number, prefix = 'm') =>
  Array.from({ length: count }, (_, i) =>
    createUserTextMessage(`${prefix}${i}`, { createdAt: 1000 + i }),
  );

async function runPasses(count: number): Promise<void> {
  for (let i = 0; i < count; i += 1) await service.syncAllPending();
}

const statusOf = async (id: string) => (await MessageRepository.getById(id))?.syncStatus;

it('uploads the newest 50 messages first, and the others in later passes', async () => {
  await store(texts(120));
  await service.syncAllPending();
  expect(server.arrivedIds).toHaveLength(50);
  expect(server.arrivedIds).toEqual(expect.arrayContaining(['m70', 'm119']));
  await runPasses(2);
  expect(server.arrivedIds).toHaveLength(120);
  expect(await MessageRepository.getSyncMeta('chat')).toMatchObject({ pendingUploadCount: 0 });
});

it.each([
  ['no network', 'down' as const],
  ['lost responses', 'lost' as const],
  ['server errors', 500],
])('uploads each message once after a long time with %s', async (_, fault) => {
  expectLogs('[SyncService] syncPendingMessages: AxiosError');
  await store(texts(70));
  await store(texts(3, 'other'), 'other');
  server.getFault = () => fault;
  await runPasses(25);
  expect(await MessageRepository.getPendingCount()).toBe(73);

  server.getFault = () => null;
  await runPasses(6);
  expect(server.arrivedIds).toHaveLength(73);
  expect(await MessageRepository.getPendingCount()).toBe(0);
  expect((await MessageRepository.getById('m0'))?.serverMessageId).toBe('server-m0');
});

it('uploads the other messages even if the server cannot process one of them', async () => {
  expectLogs('[SyncService] syncPendingMessages: AxiosError');
  await store(texts(60));
  const rejectWith = (status: number) => {
    server.getFault = ({ body }) =>
      JSON.stringify(body.messages ?? '').includes('"m58"') ? status : null;
  };
  rejectWith(500);
  await runPasses(20);
  expect(server.arrivedIds).toHaveLength(59);
  expect(await statusOf('m58')).toBe('pending');

  // From now on, the server rejects the message. The service retries the upload once, and does not
  // try again until the next start.
  rejectWith(400);
  await runPasses(3);
  expect(await statusOf('m58')).toBe('failed');
});

it('skips messages that cannot be uploaded yet', async () => {
  const unsent = JSON.stringify({ type: 'user_image', imageUri: 'file:a' });
  const pictures = texts(60, 'picture').map((message) => ({
    ...message,
    content: unsent,
    createdAt: 5000,
  }));
  await store([...pictures, createUserTextMessage('m')]);
  await service.syncAllPending();
  expect(server.arrivedIds).toEqual(['m']);
  expect(await MessageRepository.getPendingCount()).toBe(60);
});

it("uploads the text of a role's voice message first, and its audio as an edit", async () => {
  const voice = { type: 'voice_message', content: 'hm' };
  await store([createUserTextMessage('v', { role: 'assistant', content: JSON.stringify(voice) })]);
  await service.syncAllPending();
  expect(server.messages.get('v')?.content).toEqual(voice);

  const voiceWithAudio = { ...voice, url: 'file:a', remoteUrl: 'key', duration: 2 };
  await MessageRepository.updateContent('v', JSON.stringify(voiceWithAudio));
  await service.syncAllPending();
  const { url: _, ...sent } = voiceWithAudio;
  expect(server.messages.get('v')?.content).toEqual(sent);
});

it('sends several edits of a message in their order', async () => {
  await store(texts(1));
  await service.syncAllPending();
  // Delay the request of the first edit. If the service did not wait for its response, the second
  // edit would reach the server first.
  const delays = [40, 0];
  const { put } = server.client;
  Object.assign(apiClient, {
    put: async (...request: Parameters<typeof put>) => {
      await new Promise((resolve) => setTimeout(resolve, delays.shift()));
      return put(...request);
    },
  });
  const edits = ['first', 'second'].map(async (words) => {
    await MessageRepository.updateContent('m0', words);
    await service.syncMessage('chat', createUserTextMessage('m0'));
  });
  await Promise.all(edits);
  expect(server.messages.get('m0')?.content).toEqual({ type: 'text', content: 'second' });
});

it('does not restore a message that another device has deleted', async () => {
  await store(texts(1));
  await service.syncAllPending();
  server.messages.delete('m0');
  await MessageRepository.updateContent('m0', 'better words');
  await runPasses(2);
  expect(server.arrivedIds).toEqual([]);
  expect(await MessageRepository.getById('m0')).toMatchObject({
    content: 'better words',
    syncStatus: 'synced',
  });
});

it('uploads the other messages if one cannot be converted', async () => {
  expectLogs('[SyncService] convert');
  await store([
    createUserTextMessage('good'),
    createUserTextMessage('empty', { role: 'assistant', content: '' }),
    createUserTextMessage('reply', {
      role: 'assistant',
      content: JSON.stringify({ type: 'text', content: 'hi' }),
    }),
  ]);
  await service.syncPendingMessages('chat');
  expect(server.arrivedIds.sort()).toEqual(['good', 'reply']);
  expect(await statusOf('empty')).toBe('failed');
});

it('keeps messages pending until their chat has a conversation on the server', async () => {
  setContacts(() => [{ id: 'chat', name: 'chat' }]);
  await store(texts(1));
  expect(await service.syncMessage('chat', createUserTextMessage('m0'))).toBe(false);
  await runPasses(5);
  expect(await statusOf('m0')).toBe('pending');

  setContacts(() => [createContact('chat')]);
  await service.syncAllPending();
  expect(server.arrivedIds).toEqual(['m0']);
});

it('uploads a message again if the response was lost, and accepts the result "exists"', async () => {
  expectLogs('Failed to sync message m0');
  await store(texts(1));
  server.getFault = () => 'lost';
  expect(await service.syncMessage('chat', createUserTextMessage('m0'))).toBe(false);
  expect(await statusOf('m0')).toBe('pending');
  server.getFault = () => null;
  expect(await service.syncMessage('chat', createUserTextMessage('m0'))).toBe(true);
  expect(await statusOf('m0')).toBe('synced');
  expect(server.arrivedIds).toEqual(['m0']);
});

it('uploads an edit that was made during the upload of the message', async () => {
  await store(texts(1));
  let edit: Promise<void> | undefined;
  server.getFault = () => {
    edit ??= MessageRepository.updateContent('m0', 'better words');
    return null;
  };
  await service.syncPendingMessages('chat');
  await edit;
  expect(await statusOf('m0')).toBe('pending');
  await service.syncPendingMessages('chat');
  expect(server.messages.get('m0')?.content).toEqual({ type: 'text', content: 'better words' });
  expect(await statusOf('m0')).toBe('synced');
});

it('ignores the result of an upload if the session has ended', async () => {
  await store(texts(1));
  const before = await MessageRepository.getSyncMeta('chat');
  server.getFault = () => {
    abortAllRunningTasksOfSession();
    return null;
  };
  const result = await service.syncPendingMessages('chat');
  expect(server.arrivedIds).toEqual(['m0']);
  expect(result.syncedCount).toBe(0);
  // The result must not be stored: the user has signed out, so the database may already belong to
  // the next user.
  expect(await statusOf('m0')).toBe('pending');
  expect(await MessageRepository.getSyncMeta('chat')).toEqual(before);
});

it('does not change the status of a message if its upload fails after the session', async () => {
  expectLogs('Failed to sync message m0');
  await store([createUserTextMessage('m0', { syncStatus: 'failed' })]);
  server.getFault = () => {
    abortAllRunningTasksOfSession();
    return 'down';
  };
  expect(await service.syncMessage('chat', createUserTextMessage('m0'))).toBe(false);
  expect(await statusOf('m0')).toBe('failed');
});

it('starts a new pass after "stop", even if the old one is still running', async () => {
  service = new SyncServiceImpl({ chatSyncInterval: 500 });
  await store(texts(1));
  await store(texts(1, 'new'), 'other');
  const oldPass = service.syncAllPending();
  while (server.arrivedIds.length < 1) await new Promise((later) => setTimeout(later));
  service.stop();
  await service.syncAllPending();
  expect(server.arrivedIds).toHaveLength(2);
  await oldPass;
  expect(server.arrivedIds).toHaveLength(2);
});

it('uploads the stored version of a message, not the copy of the caller', async () => {
  await MessageRepository.updateSyncMeta('chat', { clearMessagesTs: 5000 });
  await store(texts(1));
  await MessageRepository.updateContent('m0', 'better words');
  expect(await service.syncMessage('chat', createUserTextMessage('m0'))).toBe(true);
  expect(server.messages.get('m0')).toMatchObject({
    clientMessageTs: 5001,
    content: { content: 'better words' },
  });
});

it('uploads other messages even if edits get no response', async () => {
  expectLogs('The response has no result for any of the messages');
  await store(texts(60));
  await runPasses(2);
  for (let i = 0; i < 60; i += 1) await MessageRepository.updateContent(`m${i}`, 'better words');
  await store([createUserTextMessage('old')]);
  server.getFault = ({ path }) => (path.endsWith('/edit') ? 500 : null);
  await runPasses(10);
  expect(server.arrivedIds).toContain('old');
  expect(await MessageRepository.getPendingCount()).toBe(60);

  server.getFault = () => null;
  await runPasses(10);
  expect(await MessageRepository.getPendingCount()).toBe(0);
  expect(server.messages.get('m0')?.content).toEqual({ type: 'text', content: 'better words' });
});

it('uploads a message that a role has recalled with its original text, then recalls it', async () => {
  expectLogs('Failed to recall role message after sync');
  const recalled = {
    type: 'recalled_message',
    source: 'assistant_generated',
    originalType: 'text',
    originalPayload: { type: 'text', content: 'I miss you' },
    innerThoughts: ['too  fast'],
  };
  await store([
    createUserTextMessage('r', { role: 'assistant', content: JSON.stringify(recalled) }),
  ]);
  server.getFault = ({ path }) => (path.endsWith('/recall') ? 500 : null);
  await service.syncPendingMessages('chat');
  expect(server.messages.get('r')?.content).toEqual(recalled.originalPayload);
  expect(await statusOf('r')).toBe('failed');
  expect(SyncStorage.getItem('role_recall_thoughts:chat')).toBe('{"r":["too fast","too fast"]}');

  server.getFault = () => null;
  await service.syncAllPending();
  expect(server.recalledIds).toEqual(new Set(['r']));
  expect(await statusOf('r')).toBe('synced');
});

it('sends no requests for the official assistant, or during the upload of the chat history', async () => {
  await service.syncPendingMessages('official-assistant');
  expect(server.requests).toEqual([]);
  await store(texts(1));
  const migration = { status: 'running', currentChatId: 'chat' };
  SyncStorage.setItem('global_migration_state', JSON.stringify(migration));
  await service.syncAllPending();
  expect(server.requests).toEqual([]);
});

it('notifies its listeners, and uploads one batch of a chat at a time', async () => {
  await store(texts(2));
  const seen: unknown[] = [];
  const stop = service.addListener((...status) => seen.push(status));
  const [first, second] = await Promise.all([
    service.syncPendingMessages('chat'),
    service.syncPendingMessages('chat'),
  ]);
  expect([first.syncedCount, second.syncedCount]).toEqual([2, 0]);
  server.getFault = () => 'down';
  stop();
  expect(seen).toEqual([
    ['syncing', 'chat'],
    ['idle', 'chat'],
  ]);
});
