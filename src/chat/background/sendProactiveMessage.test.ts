import { getAiJson } from '@/ai';
import { abortAllRunningTasksOfSession, appEvents, EVENTS } from '@/core/events';
import {
  activeChatContactIdAtom,
  atomStore,
  configAtom,
  DEFAULT_CHAT_CONFIG,
  getContacts,
  getTodayBackgroundCount,
  resetTodayBackgroundCount,
  setContacts,
  setImmersiveRoleplayEnabled,
  unreadAtom,
  updateRole,
} from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { deleteChat } from '@/session';
import { mockApi } from '@/session/testing';
import { closeDatabase, MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import {
  sendProactiveMessage,
  type ProactiveMessageContextWithBalance,
} from './sendProactiveMessage';

jest.mock('@/ai', () => ({ ...jest.requireActual('@/ai'), getAiJson: jest.fn() }));

const askModel = jest.mocked(getAiJson);
const context: ProactiveMessageContextWithBalance = {
  balance: 5,
  profile: { id: 'user', name: 'Lin', status: '' },
  backgroundPromptExtra: '',
  refetchAssets: jest.fn(),
};
const role: Contact = { id: 'role', name: 'Mio', blockedByUser: true, languageCode: 'en' };
const readStoredMessages = () => MessageRepository.getAllMessages('role');
const reply = (...actions: object[]) => askModel.mockResolvedValueOnce(JSON.stringify(actions));
const hello = { type: 'text', content: 'The bakery had your buns again' };

beforeEach(async () => {
  jest.clearAllMocks();
  askModel.mockReset();
  resetTodayBackgroundCount();
  atomStore.set(configAtom, DEFAULT_CHAT_CONFIG);
  atomStore.set(unreadAtom, []);
  atomStore.set(activeChatContactIdAtom, null);
  setContacts(() => [role]);
  await createTestDatabase();
});
afterEach(() => jest.useRealTimers());

it('stores the allowed messages of the reply, and updates the chat and the chat list', async () => {
  const showInOpenChat = jest.fn();
  appEvents.once(EVENTS.BLOCKED_MESSAGE_NEW, showInOpenChat);
  const unusable = [
    { type: 'ban' },
    { type: 'text', content: '' },
    { type: 'transfer', amount: 0 },
  ];
  reply(...unusable, hello, { type: 'tap', suffix: 'gently' });
  await sendProactiveMessage(context);
  const stored = await readStoredMessages();
  expect(stored.map(({ content }) => JSON.parse(content).type)).toEqual(['text', 'tap']);
  expect(stored[0]).toMatchObject({ blockedWhenSent: true, syncStatus: 'pending' });
  expect(JSON.parse(stored[0]!.content).messageId).not.toBe(stored[0]!.id);
  const newMessages = stored.map(({ id }) => expect.objectContaining({ id }));
  expect(showInOpenChat).toHaveBeenCalledWith({ contactId: 'role', newMessages });
  expect(atomStore.get(unreadAtom)).toMatchObject([{ contactId: 'role', count: 2 }]);
  expect(getContacts()[0]!.lastMessage).toBeTruthy();
  expect(getTodayBackgroundCount()).toBe(1);
  expect(askModel.mock.lastCall![2]).toBe('background');
});

it('does not send texts to the AI that have not passed moderation', async () => {
  const storeMessage = (id: string, syncStatus: 'local' | 'synced', content: string) =>
    MessageRepository.insert('role', {
      id,
      role: 'user',
      createdAt: 1,
      syncStatus,
      content: JSON.stringify({ type: 'text', content }),
    });
  await storeMessage('a', 'synced', 'Good morning');
  await storeMessage('b', 'local', 'Something refused');
  reply();
  await sendProactiveMessage(context);
  const request = JSON.stringify(askModel.mock.lastCall![0]);
  expect(request).toContain('Good morning');
  expect(request).not.toContain('Something refused');
});

test.each<[string, () => unknown]>([
  ['the chat was opened', () => atomStore.set(activeChatContactIdAtom, 'role')],
  ['the role has blocked the user', () => updateRole('role', { blocked: true })],
  ['the role was deleted', () => setContacts(() => [])],
  ['the session has ended', () => abortAllRunningTasksOfSession()],
  ['the chat was cleared', () => deleteChat('role')],
])('stores nothing if %s during the request', async (_, change) => {
  askModel.mockImplementationOnce(async () => {
    change();
    return JSON.stringify([hello]);
  });
  await sendProactiveMessage(context);
  expect(askModel).toHaveBeenCalledTimes(1);
  expect(await readStoredMessages()).toEqual([]);
  expect(getTodayBackgroundCount()).toBe(0);
});

it('refetches the balance even if the message is not stored', async () => {
  askModel.mockImplementationOnce(async () => {
    atomStore.set(activeChatContactIdAtom, 'role');
    return JSON.stringify([hello]);
  });
  await sendProactiveMessage(context);
  expect(context.refetchAssets).toHaveBeenCalledTimes(1);
});

it('sends no request while another one is in flight', async () => {
  let finish!: (reply: string) => void;
  askModel.mockReturnValueOnce(new Promise((resolve) => (finish = resolve)));
  const first = sendProactiveMessage(context);
  await sendProactiveMessage(context);
  finish('[]');
  await first;
  expect(askModel).toHaveBeenCalledTimes(1);
});

test.each<[string, () => unknown]>([
  ['if another tab owns the database', () => closeDatabase()],
  ['from a role in story mode', () => setImmersiveRoleplayEnabled('role', true)],
  [
    'from the official assistant',
    () => setContacts(() => [{ ...role, id: OFFICIAL_ASSISTANT_ID }]),
  ],
  [
    'after the daily limit is reached',
    () => atomStore.set(configAtom, { ...DEFAULT_CHAT_CONFIG, backgroundMessageLimit: 0 }),
  ],
])('requests no message %s', async (_, prepare) => {
  await prepare();
  await sendProactiveMessage(context);
  setImmersiveRoleplayEnabled('role', false);
  expect(askModel).not.toHaveBeenCalled();
});

it('requests no message without a balance', async () => {
  await sendProactiveMessage({ ...context, balance: 0 });
  expect(askModel).not.toHaveBeenCalled();
});

it('counts unusable replies towards the daily limit, and counts nothing without a limit', async () => {
  reply({ type: 'sticker', id: 'a', name: 'b' });
  await sendProactiveMessage(context);
  expect(await readStoredMessages()).toEqual([]);
  expect(getTodayBackgroundCount()).toBe(1);
  jest.useFakeTimers({ now: Date.now() + 24 * 60 * 60_000, doNotFake: ['setTimeout'] });
  expect(getTodayBackgroundCount()).toBe(0);

  atomStore.set(configAtom, { ...DEFAULT_CHAT_CONFIG, backgroundMessageLimit: undefined });
  reply(hello);
  await sendProactiveMessage(context);
  expect(getTodayBackgroundCount()).toBe(0);
});

it('updates the role and retries if its creator has changed the settings', async () => {
  setContacts(() => [{ ...role, templateId: 'ada', settingVersion: '1' }]);
  mockApi({
    'GET /v1/bot/ada': { body: { id: 'ada', nickname: 'Countess', settingVersion: '7' } },
  });
  const conflict = { code: 1213, message: 'BotSettingVersionConflict' };
  askModel.mockRejectedValueOnce(new Error('Refused', { cause: conflict }));
  reply(hello);
  await sendProactiveMessage(context);
  const sentRequests = askModel.mock.calls.map(([request, , , options]) => [
    options?.botSettingVersion,
    JSON.stringify(request).includes('Countess'),
  ]);
  expect(sentRequests).toEqual([
    ['1', false],
    ['7', true],
  ]);
  expect(await readStoredMessages()).toHaveLength(1);
});

it('reports the version of the settings in the prompt, even if the settings have just changed', async () => {
  setContacts(() => [{ ...role, settingVersion: '1' }]);
  jest.spyOn(MessageRepository, 'getCount').mockImplementationOnce(async () => {
    updateRole('role', { name: 'Countess', settingVersion: '2' });
    return 0;
  });
  reply(hello);
  await sendProactiveMessage(context);
  const [request, , , options] = askModel.mock.lastCall!;
  expect(JSON.stringify(request)).toContain('Mio');
  expect(options?.botSettingVersion).toBe('1');
});

it('marks a role as deleted if the server does not know it, and requests no more messages', async () => {
  askModel.mockRejectedValueOnce(new Error('BotNotFound'));
  await sendProactiveMessage(context);
  expect(getContacts()[0]!.sourceDeleted).toBe(true);
  await sendProactiveMessage(context);
  expect(askModel).toHaveBeenCalledTimes(1);
});
