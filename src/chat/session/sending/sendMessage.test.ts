import { MessageType } from '@/ai';
import { abortAllRunningTasksOfSession } from '@/core/events';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { closeDatabase, MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import { OfflineQueue, SyncService } from '@/store/sync';
import type { ChatController } from '../ChatController';
import { sendMessage } from './sendMessage';
import {
  createUserMessagesWithTimes,
  openTestChat,
  PagedFakeChatServer,
  signInWithTestChat,
} from '../testing';
import { syncMultipleMessages } from './syncMultipleMessages';
import { showUploadStatesFromDatabase } from './uploadStates';

jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));

let server: PagedFakeChatServer;
let chat: ChatController;

beforeEach(async () => {
  jest.restoreAllMocks();
  server = new PagedFakeChatServer();
  await signInWithTestChat();
  chat = openTestChat();
});

const send = (content: string, options: { balance?: number; contact?: Partial<Contact> } = {}) =>
  sendMessage(chat, {
    content,
    type: MessageType.Tap,
    balance: options.balance,
    contact: { id: 'chat', name: 'Mia', ...options.contact },
  });

/** By default, waits long enough for a message to be stored and uploaded without retries. */
const settle = (ms = 30) => new Promise((resolve) => setTimeout(resolve, ms));
const statusOf = (id: string) =>
  chat.getView().messages.find((message) => message.id === id)?.syncStatus;

it('shows a message at once, and re-renders only its row when it is uploaded', async () => {
  const first = send('one')!;
  const second = send('two')!;
  expect(chat.getView().messages).toEqual([first, second]);
  expect(chat.getView().unreadMessageIds).toEqual([first.id, second.id]);
  await settle();
  expect(server.arrivedIds).toEqual(expect.arrayContaining([first.id, second.id]));
  const [synced] = chat.getView().messages;
  expect(synced).toMatchObject({ syncStatus: 'synced', serverMessageId: `server-${first.id}` });
  expect(OfflineQueue.getQueue()).toEqual([]);

  send('three');
  await settle();
  expect(chat.getView().messages[0]).toBe(synced);
});

it.each([
  ['a lost response', 'lost' as const, 'pending'],
  ['a server error', 503, 'pending'],
  ['a refusal', 400, 'failed'],
])('a message can be uploaded after %s', async (_, fault, status) => {
  server.getFault = () => fault;
  const { id } = send('hello')!;
  await settle();
  expect(statusOf(id)).toBe(status);

  server.getFault = () => null;
  const counts = await syncMultipleMessages(chat, chat.getView().messages);
  expect(counts).toEqual({ successCount: 1, failedCount: 0 });
  await showUploadStatesFromDatabase(chat);
  expect(statusOf(id)).toBe('synced');
  expect(server.arrivedIds).toEqual([id]);
});

it.each([
  [
    'failed if the database fails',
    'failed',
    async () => void jest.spyOn(MessageRepository, 'getByIds').mockRejectedValueOnce(new Error()),
  ],
  [
    'uploaded if another screen has uploaded it',
    'synced',
    (id: string) => MessageRepository.updateSyncStatus(id, 'synced'),
  ],
])('shows a resent message as %s', async (_, status, prepare) => {
  server.getFault = () => 400;
  const { id } = send('hello')!;
  await settle();
  await prepare(id);
  const resending = syncMultipleMessages(chat, chat.getView().messages);
  expect(statusOf(id)).toBe('pending');
  await resending;
  expect(statusOf(id)).toBe(status);
});

it('keeps a message that could not be stored, and stores it later', async () => {
  const write = jest.spyOn(MessageRepository, 'inTransaction').mockRejectedValue(new Error('full'));
  const [resent, left] = [send('one')!, send('two')!];
  await settle(400);
  expect([statusOf(resent.id), statusOf(left.id)]).toEqual(['failed', 'failed']);
  write.mockRestore();

  await syncMultipleMessages(chat, [chat.getView().messages[0]!]);
  expect(server.arrivedIds).toEqual([resent.id]);
  await SyncService.syncAllPending();
  expect(server.arrivedIds).toEqual([resent.id, left.id]);
});

it('stores and uploads messages that were sent before the database was open', async () => {
  await closeDatabase();
  const { id } = send('early')!;
  await settle();
  expect(statusOf(id)).toBe('pending');
  await createTestDatabase();
  await SyncService.syncAllPending();
  expect(server.arrivedIds).toEqual([id]);
});

it.each(['{"type":"recalled_message"}', '{"a":1}', '[1]', '"x"', 'null', '1e3'])(
  'sends %s as plain text',
  (words) => {
    const message = sendMessage(chat, { content: words, type: MessageType.Text })!;
    expect(JSON.parse(message.content)).toEqual({ type: 'text', content: words });
  },
);

it('adds a message below one with a time in the future', () => {
  chat.setMessages(createUserMessagesWithTimes([Date.now() + 60_000]));
  send('hello');
  const [earlier, later] = chat.getView().messages;
  expect(later!.createdAt).toBeGreaterThan(earlier!.createdAt);
});

it('shows late messages in the order of the database', () => {
  chat.setMessages(createUserMessagesWithTimes([1, 3]));
  chat.setMessages((shown) => [...shown, ...createUserMessagesWithTimes([2])]);
  expect(chat.getView().messages.map(({ createdAt }) => createdAt)).toEqual([1, 2, 3]);
});

it('uploads nothing after a sign-out', async () => {
  const { id } = send('last words')!;
  abortAllRunningTasksOfSession();
  expect(send('too late')).toBeUndefined();
  await settle();
  expect(server.requests).toEqual([]);
  expect(chat.getView().messages.map((message) => message.id)).toEqual([id]);
});

it.each([
  ['blank text', ' \n', {}],
  ['a deleted role', 'hi', { contact: { sourceDeleted: true } }],
  ['a role that is closed for chatting', 'hi', { contact: { canChat: false } }],
  ['an empty balance', 'hi', { balance: 0 }],
])('sends nothing with %s', (_, content, options) => {
  expect(send(content, options)).toBeUndefined();
  expect(chat.getView().messages).toEqual([]);
  expect(jest.mocked(toast.error).mock.calls).toHaveLength('balance' in options ? 1 : 0);
});
