import { abortAllRunningTasksOfSession } from '@/core/events';
import { checkText } from '@/core/moderation';
import { atomStore } from '@/core/state';
import { MessageRepository } from '@/store';
import { loadChat } from '../reading/loadChat';
import {
  createUserMessagesWithTimes,
  openTestChat,
  PagedFakeChatServer,
  signInWithTestChat,
} from '../testing';
import { moderateTexts } from './textModeration';
import { getDueReplies } from '../replies/replyAttempts';
import { sendUnsentTexts } from './unsentTexts';

jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
jest.mock('@/core/moderation', () => ({ checkText: jest.fn() }));

let server: PagedFakeChatServer;

/** Stores texts that the user wrote offline in a chat that is now closed. */
const writeOffline = (times: number[]) =>
  MessageRepository.insertBatch(
    'chat',
    createUserMessagesWithTimes(times, { syncStatus: 'local' }),
  );

const answerChecks = (isApproved: boolean) =>
  jest.mocked(checkText).mockImplementation(async () => {
    await settle(10);
    return { isApproved, hint: [] };
  });

const settle = (ms = 60) => new Promise((resolve) => setTimeout(resolve, ms));

beforeEach(async () => {
  jest.mocked(checkText).mockClear();
  answerChecks(true);
  server = new PagedFakeChatServer();
  await signInWithTestChat();
});

it('uploads the texts of a closed chat in order, and keeps its reply pending', async () => {
  await writeOffline([3, 1, 2]);
  await sendUnsentTexts();
  await settle();
  expect(server.arrivedIds).toEqual(['m1', 'm2', 'm3']);

  const chat = openTestChat();
  await loadChat(chat);
  expect(getDueReplies('chat', chat.getView().messages)).toHaveLength(1);
});

it('uploads a text only once if its chat opens meanwhile, and shows its upload state', async () => {
  await writeOffline([1]);
  void sendUnsentTexts();
  const chat = openTestChat();
  await loadChat(chat);
  await Promise.all([moderateTexts(chat), sendUnsentTexts()]);
  await settle();
  expect(checkText).toHaveBeenCalledTimes(1);
  expect(server.countRequests('batch-import')).toBe(1);
  expect(chat.getView().messages).toMatchObject([{ id: 'm1', syncStatus: 'synced' }]);
});

it('keeps a refused text until its chat opens, then returns it to the composer', async () => {
  answerChecks(false);
  await writeOffline([4]);
  await sendUnsentTexts();
  await settle();
  await sendUnsentTexts();
  await settle();
  expect(checkText).toHaveBeenCalledTimes(1);
  expect(await MessageRepository.getById('m4')).toMatchObject({ syncStatus: 'local' });

  const chat = openTestChat();
  await loadChat(chat);
  await moderateTexts(chat);
  expect(atomStore.get(chat.draft)).toBe('words of m4');
  expect(chat.getView().messages).toEqual([]);
  expect(server.arrivedIds).toEqual([]);
});

it('uploads nothing if the user signs out during the moderation', async () => {
  jest.mocked(checkText).mockImplementation(async () => {
    abortAllRunningTasksOfSession();
    return { isApproved: true, hint: [] };
  });
  await writeOffline([5]);
  await sendUnsentTexts();
  await settle();
  expect(checkText).toHaveBeenCalledTimes(1);
  expect(server.arrivedIds).toEqual([]);
});
