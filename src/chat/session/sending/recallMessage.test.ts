import { createMessage } from '@/ai';
import { apiClient } from '@/core/api';
import type { ApiFailure } from '@/core/api/apiFailure';
import { showApiErrorAndGetErrorToThrow } from '@/core/api/rejection';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { i18n } from '@/core/i18n';
import { parseMessageContent } from '@/model';
import { toast } from '@/platform/toast';
import { MessageRepository } from '@/store';
import type { ChatController } from '../ChatController';
import { loadChat } from '../reading/loadChat';
import { openTestChat, PagedFakeChatServer, signInWithTestChat } from '../testing';
import { recallMessage } from './recallMessage';
import { storeMessages } from './storeMessages';
import { uploadMessage } from './uploadMessage';

jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
const mockNetwork = { isOnline: true };
jest.mock('@/platform/network', () => ({
  ...jest.requireActual('@/platform/network'),
  isConnected: async () => mockNetwork.isOnline,
}));

let server: PagedFakeChatServer;
let chat: ChatController;

beforeEach(async () => {
  jest.mocked(toast.error).mockClear();
  mockNetwork.isOnline = true;
  server = new PagedFakeChatServer();
  // Show the errors of failed requests, as the real API client does.
  Object.assign(apiClient, {
    post: (path: string, body: object, options: object) =>
      server.client.post(path, body).catch((failure: ApiFailure) => {
        throw showApiErrorAndGetErrorToThrow(Object.assign(failure, { config: options }));
      }),
  });
  await signInWithTestChat();
  chat = openTestChat();
});

async function write(age = 0) {
  const message = createMessage('user', 'words', { syncStatus: 'pending' });
  message.createdAt -= age;
  chat.setMessages([message]);
  await storeMessages(chat, [message]);
  return message;
}
const typesNow = async (id: string) => [
  parseMessageContent(chat.getView().messages[0]!.content).type,
  parseMessageContent((await MessageRepository.getById(id))!.content).type,
];

it.each([
  ['is still being uploaded', false],
  ['was uploaded', true],
])('recalls a message that %s, only once', async (_, isUploaded) => {
  const message = await write();
  const upload = uploadMessage(chat, message);
  if (isUploaded) await upload;
  const recalls = await Promise.all([
    recallMessage(chat, message.id),
    recallMessage(chat, message.id),
  ]);
  await upload;
  expect(recalls.filter(Boolean)).toMatchObject([
    { recalledAction: { originalPayload: { type: 'text', content: 'words' } } },
  ]);
  expect(server.requests.map(({ path }) => path.split('/').at(-1))).toEqual([
    'batch-import',
    'recall',
  ]);
  expect(await typesNow(message.id)).toEqual(['recalled_message', 'recalled_message']);
  expect((await MessageRepository.getById(message.id))?.syncStatus).toBe('synced');
});

it.each([
  ['there is no network', () => (mockNetwork.isOnline = false), 0, '当前网络不可用，无法撤回'],
  ['it is older than two minutes', () => undefined, 121_000, '该消息超过撤回时间，无法撤回'],
  [
    'the server fails',
    () => (server.getFault = ({ path }) => (path.endsWith('/recall') ? 503 : null)),
    0,
    '撤回失败，请稍后重试',
  ],
])('does not change a message if %s', async (_, prepare, age, words) => {
  const message = await write(age);
  await uploadMessage(chat, message);
  prepare();
  expect(await recallMessage(chat, message.id)).toBeNull();
  expect(jest.mocked(toast.error).mock.lastCall?.[0]).toBe(i18n.t(words));
  expect(await typesNow(message.id)).toEqual(['text', 'text']);
  expect(chat.getView().messages[0]).toMatchObject({ content: 'words', syncStatus: 'synced' });
});

it.each([
  ["the server's response is lost", 'lost' as const],
  ['the server first fails', 503],
  ['another device has recalled it', 400],
  ['the database then fails', null],
])('recalls a message without an error even if %s', async (_, firstFault) => {
  const message = await write();
  await uploadMessage(chat, message);
  server.errorMessage = 'The message is already recalled';
  server.getFault = ({ path }) => {
    if (!path.endsWith('/recall')) return null;
    if (firstFault === null) {
      jest.spyOn(MessageRepository, 'updateSyncStatus').mockRejectedValueOnce(new Error('full'));
    }
    if (server.recalledIds.has(message.id)) return 400;
    return server.countRequests('/recall') === 1 ? firstFault : null;
  };
  expect(await recallMessage(chat, message.id)).not.toBeNull();
  expect(await typesNow(message.id)).toEqual(['recalled_message', 'recalled_message']);
  expect(toast.error).not.toHaveBeenCalled();
});

it('recalls nothing if the session ends while the message is being uploaded', async () => {
  const message = await write();
  server.getFault = () => {
    abortAllRunningTasksOfSession();
    return null;
  };
  expect(await recallMessage(chat, message.id)).toBeNull();
  expect(server.countRequests('/batch-import')).toBe(1);
  expect(server.countRequests('/recall')).toBe(0);
});

it.each([
  ['restores the message if the request', 'down', 'text'],
  ['keeps it recalled if only the response', 'lost', 'recalled_message'],
] as const)('%s was lost when the session ended', async (_, fault, type) => {
  const message = await write();
  await uploadMessage(chat, message);
  server.getFault = ({ path }) => {
    if (!path.endsWith('/recall')) return null;
    abortAllRunningTasksOfSession();
    return fault;
  };
  expect(await recallMessage(chat, message.id)).toBeNull();
  chat = openTestChat();
  expect(parseMessageContent((await MessageRepository.getById(message.id))!.content)).toMatchObject(
    {
      type: 'recalled_message',
    },
  );
  await loadChat(chat);
  expect(await typesNow(message.id)).toEqual([type, type]);
});
