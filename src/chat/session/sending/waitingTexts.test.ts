import { abortSession } from '@/core/events';
import { checkText } from '@/core/moderation';
import { store } from '@/core/state';
import { MessageRepository } from '@/store';
import { loadChat } from '../reading/loadChat';
import { ChatServer, openChat, startChatAccount, textsAt } from '../testing';
import { releaseTexts } from './textChecks';
import { claimDueReplies } from '../replies/dueReplies';
import { sendWaitingTexts } from './waitingTexts';

jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
jest.mock('@/core/moderation', () => ({ checkText: jest.fn() }));

let server: ChatServer;

/** What the user has written without a network, in a chat that is closed now. */
const writeOffline = (times: number[]) =>
  MessageRepository.insertBatch('chat', textsAt(times, { syncStatus: 'local' }));

const answerChecks = (isApproved: boolean) =>
  jest.mocked(checkText).mockImplementation(async () => {
    await settle(10);
    return { isApproved, hint: [] };
  });

const settle = (ms = 60) => new Promise((resolve) => setTimeout(resolve, ms));

beforeEach(async () => {
  jest.mocked(checkText).mockClear();
  answerChecks(true);
  server = new ChatServer();
  await startChatAccount();
});

it('sends the texts of a closed chat in their order, whose role is asked later', async () => {
  await writeOffline([3, 1, 2]);
  await sendWaitingTexts();
  await settle();
  expect(server.arrivedIds).toEqual(['m1', 'm2', 'm3']);

  const chat = openChat();
  await loadChat(chat);
  expect(claimDueReplies('chat', chat.getView().messages)).toHaveLength(1);
});

it('sends a text once when its chat is opened meanwhile, and shows how far it is', async () => {
  await writeOffline([1]);
  void sendWaitingTexts();
  const chat = openChat();
  await loadChat(chat);
  await Promise.all([releaseTexts(chat), sendWaitingTexts()]);
  await settle();
  expect(checkText).toHaveBeenCalledTimes(1);
  expect(server.countRequests('batch-import')).toBe(1);
  expect(chat.getView().messages).toMatchObject([{ id: 'm1', syncStatus: 'synced' }]);
});

it('leaves a refused text where it is until its chat is opened', async () => {
  answerChecks(false);
  await writeOffline([4]);
  await sendWaitingTexts();
  await settle();
  await sendWaitingTexts();
  await settle();
  expect(checkText).toHaveBeenCalledTimes(1);
  expect(await MessageRepository.getById('m4')).toMatchObject({ syncStatus: 'local' });

  const chat = openChat();
  await loadChat(chat);
  await releaseTexts(chat);
  expect(store.get(chat.draft)).toBe('words of m4');
  expect(chat.getView().messages).toEqual([]);
  expect(server.arrivedIds).toEqual([]);
});

it('sends nothing for a user who has signed out during the check', async () => {
  await writeOffline([5]);
  await sendWaitingTexts();
  abortSession();
  await settle();
  expect(checkText).toHaveBeenCalledTimes(1);
  expect(server.arrivedIds).toEqual([]);
});
