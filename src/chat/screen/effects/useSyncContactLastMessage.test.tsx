import { act, renderHook, waitFor } from '@testing-library/react-native';
import { getContacts, setContacts } from '@/core/state';
import type { LocalMessage } from '@/model';
import { MessageRepository } from '@/store';
import { startFreshDatabase } from '@/store/db/testing';
import { useSyncContactLastMessage } from './useSyncContactLastMessage';

const noa = { id: 'noa', name: 'Noa', lastMessage: 'Good night', lastMessageTime: 5 };
const word: LocalMessage = { id: 'a', role: 'user', content: 'Hello', createdAt: 6 };
const loaded = {
  messages: [] as LocalMessage[],
  isInitialLoading: false,
  loadMoreFailed: false,
  hasNewer: false,
};

test.each([
  ['stays while the chat loads', { isInitialLoading: true }, 'Good night'],
  ['stays when nothing could be loaded', { loadMoreFailed: true }, 'Good night'],
  [
    'stays before the newest messages are there',
    { messages: [word], hasNewer: true },
    'Good night',
  ],
  ['goes with the last message', {}, ''],
  ['follows the chat', { messages: [word], loadMoreFailed: true }, 'Hello'],
])('the preview %s', async (_, state, preview) => {
  setContacts(() => [noa]);
  renderHook(() => useSyncContactLastMessage({ ...loaded, ...state }, 'user', noa));
  await act(() => new Promise((resolve) => setTimeout(resolve, 5)));
  expect(getContacts()[0]?.lastMessage).toBe(preview);
});

it('is what the role has said last, when the chat was left further up', async () => {
  await startFreshDatabase();
  setContacts(() => [noa]);
  const chat = { ...loaded, messages: [word], hasNewer: true };
  const screen = renderHook(() => useSyncContactLastMessage(chat, 'user', noa));
  const answer = {
    ...word,
    id: 'b',
    role: 'assistant',
    content: '{"type":"text","content":"Welcome"}',
    createdAt: 7,
  } as const;
  await MessageRepository.insertBatch('noa', [word, answer]);
  screen.unmount();
  await waitFor(() => expect(getContacts()[0]?.lastMessage).toBe('Welcome'));
});
