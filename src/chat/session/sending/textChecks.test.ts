import { MessageType } from '@/ai';
import { checkText } from '@/core/moderation';
import { store } from '@/core/state';
import { isConnected } from '@/platform/network';
import { typing } from '@/platform/typing';
import { MessageRepository } from '@/store';
import { loadChat } from '../reading/loadChat';
import type { OpenChat } from '../OpenChat';
import { editMessage } from './editMessages';
import { sendMessage } from './sendMessage';
import { ChatServer, openChat, startChatAccount } from '../testing';
import { releaseTexts } from './textChecks';
import { claimDueReplies } from '../replies/dueReplies';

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

let server: ChatServer;
let chat: OpenChat;

beforeEach(async () => {
  server = new ChatServer();
  jest.mocked(isConnected).mockResolvedValue(true);
  await startChatAccount();
  chat = openChat();
});

/** Answers the checks when the test says so. */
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
  return releaseTexts(chat);
}

const getTexts = () => chat.getView().messages.map(({ content }) => content);
const isReplyDue = () => claimDueReplies('chat', chat.getView().messages).length > 0;

it('stores a text at once, and uploads texts in their order when they have passed', async () => {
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

it('gives a refused text back', async () => {
  const check = holdChecks();
  const isSettled = send('words');
  await settle();
  store.set(chat.draft, 'more');
  check('words').approve(false);
  await isSettled;
  expect(isReplyDue()).toBe(false);
  expect(getTexts()).toEqual([]);
  expect(store.get(chat.draft)).toBe('words\nmore');
  await settle();
  expect(await MessageRepository.getCount('chat')).toBe(0);
});

it('asks once about a refused text that waits for the word in the making', async () => {
  let finishWord = (): void => undefined;
  jest
    .spyOn(typing, 'whenWritten')
    .mockReturnValueOnce(new Promise((resolve) => (finishWord = resolve)));
  jest.mocked(checkText).mockReset().mockRejectedValue({ status: 400 });
  const isSettled = send('words');
  await settle();
  // As with each change of the list.
  await releaseTexts(chat);
  expect(getTexts()).toEqual(['words']);
  finishWord();
  await isSettled;
  expect(checkText).toHaveBeenCalledTimes(1);
  expect(store.get(chat.draft)).toBe('words');
});

it.each([
  ['the server is down', async () => undefined],
  ['the chat is left', async () => chat.close()],
  ['there is no network', async () => void jest.mocked(isConnected).mockResolvedValue(false)],
])('keeps a text whose check comes to nothing because %s', async (_, interrupt) => {
  const check = holdChecks();
  const isSettled = send('words');
  await settle();
  await interrupt();
  check('words').fail();
  await isSettled;
  expect(isReplyDue()).toBe(false);

  jest.mocked(isConnected).mockResolvedValue(true);
  jest.mocked(checkText).mockResolvedValue({ isApproved: true, hint: [] });
  chat = openChat();
  await loadChat(chat);
  expect(getTexts()).toEqual(['words']);
  await releaseTexts(chat);
  expect(isReplyDue()).toBe(true);
  await settle();
  expect(server.arrivedIds).toHaveLength(1);
});

it('checks the words anew that were changed meanwhile', async () => {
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

it('gives a text back that the server refuses after all', async () => {
  jest.mocked(checkText).mockResolvedValue({ isApproved: true, hint: [] });
  server.fault = () => 400;
  await send('words');
  await settle();
  expect(getTexts()).toEqual([]);
  expect(store.get(chat.draft)).toBe('words');
});

it('keeps what the user has made of words that come back in the meantime', async () => {
  jest.mocked(checkText).mockResolvedValue({ isApproved: false, hint: [] });
  const isSettled = send('words');
  const [{ id } = { id: '' }] = chat.getView().messages;
  await isSettled;
  store.set(chat.draft, (written) => `${written}\nmore`);
  await editMessage(chat, id, { type: 'text', content: 'better' });
  expect(store.get(chat.draft)).toBe('better\nmore');
  store.set(chat.draft, '');
  await editMessage(chat, id, { type: 'text', content: 'best' });
  expect(store.get(chat.draft)).toBe('best');
  expect(getTexts()).toEqual([]);
});

it('says so while nobody can be asked in spite of a network', async () => {
  const check = holdChecks();
  const outcomes = [send('unchecked'), send('unsent')];
  await settle();
  server.fault = () => 503;
  check('unchecked').fail();
  check('unsent').approve(true);
  await Promise.all(outcomes);
  await settle();
  const { messages, heldUpIds } = chat.getView();
  expect(messages.map(({ syncStatus }) => syncStatus)).toEqual(['local', 'pending']);
  expect(heldUpIds).toEqual(messages.map(({ id }) => id));
});
