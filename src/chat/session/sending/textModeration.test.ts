import { MessageType } from '@/ai';
import { checkText } from '@/core/moderation';
import { abortAllRunningTasksOfChat, abortAllRunningTasksOfSession } from '@/core/events';
import { atomStore, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { isConnected } from '@/platform/network';
import { imeCompositionHandler } from '@/platform/text-composition';
import { MessageRepository } from '@/store';
import { deleteAllChatMessages, OfflineQueue } from '@/store/sync';
import { loadChat } from '../reading/loadChat';
import type { ChatController } from '../ChatController';
import { editMessage } from './editMessages';
import { sendMessage } from './sendMessage';
import { openTestChat, PagedFakeChatServer, signInWithTestChat } from '../testing';
import { moderateTexts, runAfterModeratingTexts } from './textModeration';
import { getDueReplies } from '../replies/replyAttempts';

jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
jest.mock('@/core/moderation', () => ({ checkText: jest.fn() }));
jest.mock('@/platform/network', () => ({
  ...jest.requireActual('@/platform/network'),
  isConnected: jest.fn(),
}));

let server: PagedFakeChatServer;
let chat: ChatController;

beforeEach(async () => {
  server = new PagedFakeChatServer();
  jest.mocked(isConnected).mockResolvedValue(true);
  await signInWithTestChat();
  chat = openTestChat();
});

/** Makes moderation requests wait until the test calls `approve` or `fail`. */
function holdChecks() {
  const checks = new Map<string, { approve: (isApproved: boolean) => void; fail: () => void }>();
  jest.mocked(checkText).mockImplementation(
    (text) =>
      new Promise((resolve, reject) => {
        checks.set(text, {
          approve: (isApproved) => resolve({ isApproved, hint: [] }),
          fail: () => reject(new Error('no answer')),
        });
      }),
  );
  return (text: string) => checks.get(text)!;
}

const settle = () => new Promise((resolve) => setTimeout(resolve, 30));

function send(content: string) {
  sendMessage(chat, { content, type: MessageType.Text });
  return moderateTexts(chat);
}

const getTexts = () => chat.getView().messages.map(({ content }) => content);
const isReplyDue = () => getDueReplies('chat', chat.getView().messages).length > 0;

it('stores texts at once, and uploads them in order after moderation', async () => {
  const check = holdChecks();
  const outcomes = [send('one'), send('two')];
  await settle();
  expect(await MessageRepository.getCount('chat')).toBe(2);

  check('two').approve(true);
  await settle();
  expect(server.arrivedIds).toEqual([]);
  check('one').approve(true);
  await Promise.all(outcomes);
  expect(isReplyDue()).toBe(true);
  await settle();
  expect(server.arrivedIds).toEqual(chat.getView().messages.map(({ id }) => id));
});

it('lets the caller claim the reply to a text before the next text needs one', async () => {
  const check = holdChecks();
  const claimReplies = async () => {
    await settle();
    return getDueReplies('chat', chat.getView().messages);
  };
  const outcomes = ['one', 'two'].map((content) => {
    sendMessage(chat, { content, type: MessageType.Text });
    return runAfterModeratingTexts(chat, claimReplies);
  });
  await settle();
  check('one').approve(true);
  check('two').approve(true);
  const claimed = (await Promise.all(outcomes)).flat().map(({ messageId }) => messageId);
  expect(claimed).toEqual(chat.getView().messages.map(({ id }) => id));
});

it('returns a refused text to the composer', async () => {
  const check = holdChecks();
  const isSettled = send('words');
  await settle();
  atomStore.set(chat.draft, 'more');
  check('words').approve(false);
  await isSettled;
  expect(isReplyDue()).toBe(false);
  expect(getTexts()).toEqual([]);
  expect(atomStore.get(chat.draft)).toBe('words\nmore');
  await settle();
  expect(await MessageRepository.getCount('chat')).toBe(0);
});

it('keeps a refused text that returns to the composer just before the chat is left', async () => {
  jest.mocked(checkText).mockResolvedValue({ isApproved: false, hint: [] });
  await send('words');
  atomStore.set(chat.draft, '');
  await send('words');
  chat.close();
  chat = openTestChat();
  expect(atomStore.get(chat.draft)).toBe('words');
  atomStore.set(chat.draft, '');
  chat.close();
  expect(atomStore.get(openTestChat().draft)).toBe('');
});

it('moderates a refused text only once while it waits for the keyboard', async () => {
  let finishWord = (): void => undefined;
  jest
    .spyOn(imeCompositionHandler, 'waitForFinishedWord')
    .mockReturnValueOnce(new Promise((resolve) => (finishWord = resolve)));
  jest.mocked(checkText).mockReset().mockRejectedValue({ status: 400 });
  const isSettled = send('words');
  await settle();
  // The app moderates the chat's texts again whenever its messages change.
  await moderateTexts(chat);
  expect(getTexts()).toEqual(['words']);
  finishWord();
  await isSettled;
  expect(checkText).toHaveBeenCalledTimes(1);
  expect(atomStore.get(chat.draft)).toBe('words');
});

it.each([
  ['the server is down', async () => undefined],
  ['the chat is closed', async () => chat.close()],
  ['there is no network', async () => void jest.mocked(isConnected).mockResolvedValue(false)],
])('keeps a text whose moderation fails because %s', async (_, interrupt) => {
  const check = holdChecks();
  const isSettled = send('words');
  await settle();
  await interrupt();
  check('words').fail();
  await isSettled;
  expect(isReplyDue()).toBe(false);

  jest.mocked(isConnected).mockResolvedValue(true);
  jest.mocked(checkText).mockResolvedValue({ isApproved: true, hint: [] });
  chat = openTestChat();
  await loadChat(chat);
  expect(getTexts()).toEqual(['words']);
  await moderateTexts(chat);
  expect(isReplyDue()).toBe(true);
  await settle();
  expect(server.arrivedIds).toHaveLength(1);
});

it('moderates an approved text only once if the chat was reopened meanwhile', async () => {
  const check = holdChecks();
  const isSettled = send('words');
  await settle();
  chat.close();
  await loadChat(openTestChat());
  check('words').approve(true);
  await isSettled;
  jest.mocked(checkText).mockClear();
  // Background work, such as an image upload, can still moderate texts after the screen has closed.
  void moderateTexts(chat);
  await settle();
  expect(checkText).not.toHaveBeenCalled();
});

it('moderates a text again that was edited meanwhile', async () => {
  const check = holdChecks();
  const isSettled = send('words');
  await settle();
  await editMessage(chat, chat.getView().messages[0]!.id, { type: 'text', content: 'better' });
  check('words').approve(true);
  await isSettled;
  await settle();
  expect(server.arrivedIds).toEqual([]);
  check('better').approve(true);
  await settle();
  const [sent] = [...server.messages.values()];
  expect(sent?.content).toEqual({ type: 'text', content: 'better' });
});

it.each([
  {
    name: 'uploads the edited text',
    change: (openChat: ChatController, id: string) =>
      editMessage(openChat, id, { type: 'text', content: 'better' }),
    expected: [{ type: 'text', content: 'better' }],
  },
  {
    name: 'does not bring back the text of a cleared chat',
    change(openChat: ChatController) {
      openChat.setMessages([]);
      abortAllRunningTasksOfChat('chat');
      return deleteAllChatMessages('chat');
    },
    expected: [],
  },
])('$name if a closed screen is just reading the approved text', async ({ change, expected }) => {
  let approve = (): void => undefined;
  const verdict = { isApproved: true, hint: [] };
  jest
    .mocked(checkText)
    .mockResolvedValue(verdict)
    .mockReturnValueOnce(new Promise((resolve) => (approve = () => resolve(verdict))));
  const isSettled = send('words');
  await settle();
  const openChat = openTestChat();
  await loadChat(openChat);
  chat.close();
  const [{ id } = { id: '' }] = openChat.getView().messages;
  const { getByIds } = MessageRepository;
  jest.spyOn(MessageRepository, 'getByIds').mockImplementationOnce((ids) => {
    const reading = getByIds(ids);
    void change(openChat, id);
    return reading;
  });
  approve();
  await isSettled;
  await settle();
  expect([...server.messages.values()].map(({ content }) => content)).toEqual(expected);
});

it('returns a text to the composer if the server refuses the upload', async () => {
  jest.mocked(checkText).mockResolvedValue({ isApproved: true, hint: [] });
  server.getFault = () => 400;
  await send('words');
  await settle();
  expect(getTexts()).toEqual([]);
  expect(atomStore.get(chat.draft)).toBe('words');
});

it('edits a returned text in the composer, and keeps what the user has added', async () => {
  jest.mocked(checkText).mockResolvedValue({ isApproved: false, hint: [] });
  const isSettled = send('words');
  const [{ id } = { id: '' }] = chat.getView().messages;
  await isSettled;
  atomStore.set(chat.draft, (written) => `${written}\nmore`);
  await editMessage(chat, id, { type: 'text', content: 'better' });
  expect(atomStore.get(chat.draft)).toBe('better\nmore');
  atomStore.set(chat.draft, '');
  await editMessage(chat, id, { type: 'text', content: 'best' });
  expect(atomStore.get(chat.draft)).toBe('best');
  expect(getTexts()).toEqual([]);
});

it('marks messages whose moderation or upload gets no response, although there is a network', async () => {
  const check = holdChecks();
  const outcomes = [send('unchecked'), send('unsent')];
  await settle();
  server.getFault = () => 503;
  check('unchecked').fail();
  check('unsent').approve(true);
  await Promise.all(outcomes);
  await settle();
  const { messages, messageIdsWaitingForUpload } = chat.getView();
  expect(messages.map(({ syncStatus }) => syncStatus)).toEqual(['local', 'pending']);
  expect(messageIdsWaitingForUpload).toEqual(messages.map(({ id }) => id));
});

it('keeps an approved text for its user if they sign out before the database has stored it', async () => {
  jest.mocked(checkText).mockResolvedValue({ isApproved: true, hint: [] });
  jest.spyOn(MessageRepository, 'inTransaction').mockImplementation(async () => {
    await settle();
    return [];
  });
  const isSettled = send('secret');
  await settle();
  abortAllRunningTasksOfSession();
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'next user');
  await isSettled;
  jest.restoreAllMocks();
  expect(OfflineQueue.getItemsOf('next user')).toEqual([]);
  expect(OfflineQueue.getItemsOf('user')).toHaveLength(1);
});
