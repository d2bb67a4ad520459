import { MessageRepository } from '@/store';
import { preloadNewestMessages } from '../reading/preloadedMessages';
import { loadChat } from '../reading/loadChat';
import {
  createUserMessagesWithTimes,
  openTestChat,
  PagedFakeChatServer,
  signInWithTestChat,
} from '../testing';
import { reveal, stage } from './stagedMessages';

jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));

it('hides staged messages until they are revealed, also in a chat that opens meanwhile', async () => {
  const server = new PagedFakeChatServer();
  await signInWithTestChat();
  await MessageRepository.insertBatch('chat', createUserMessagesWithTimes([1]));
  const first = openTestChat();
  const [one, two] = createUserMessagesWithTimes([2, 3], {
    role: 'assistant',
    content: '{"type":"text","content":"hi"}',
    syncStatus: 'pending',
  });
  await stage(first, [one!, two!]);
  expect(await MessageRepository.getCount('chat')).toBe(3);
  first.close();

  await preloadNewestMessages('chat');
  const chat = openTestChat();
  const getShown = () => chat.getView().messages.map(({ id }) => id);
  await loadChat(chat);
  expect(getShown()).toEqual(['m1']);
  reveal(first, two!);
  await loadChat(chat);
  expect(getShown()).toEqual(['m1', 'm3']);
  reveal(first, one!);
  reveal(first, one!);
  await loadChat(chat);
  expect(getShown()).toEqual(['m1', 'm2', 'm3']);
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(server.arrivedIds).toHaveLength(2);
  expect(chat.getView().messages.at(-1)?.syncStatus).toBe('synced');
  chat.close();
});
