import { act, renderHook } from '@testing-library/react-native';
import { i18n, loadLanguage } from '@/core/i18n';
import { getContacts, setContacts } from '@/core/state';
import type { LocalMessage } from '@/model';
import { useSyncContactLastMessage } from './useSyncContactLastMessage';

const noa = { id: 'noa', name: 'Noa', lastMessage: 'Good night', lastMessageTime: 5 };
const hello: LocalMessage = { id: 'a', role: 'user', content: 'Hello', createdAt: 6 };
const loaded = {
  messages: [] as LocalMessage[],
  isInitialLoading: false,
  loadMoreFailed: false,
  hasNewer: false,
};

test.each([
  ['stays while the chat loads', { isInitialLoading: true }, 'Good night'],
  ['stays when the messages could not be loaded', { loadMoreFailed: true }, 'Good night'],
  [
    'stays while the newest messages are not loaded',
    { messages: [hello], hasNewer: true },
    'Good night',
  ],
  ['is cleared when the chat is empty', {}, ''],
  ['shows the last message', { messages: [hello], loadMoreFailed: true }, 'Hello'],
])('after the user has left the chat, its preview %s', async (_, state, preview) => {
  setContacts(() => [noa]);
  const chat = renderHook(() => useSyncContactLastMessage({ ...loaded, ...state }, 'user', noa));
  chat.unmount();
  await act(() => new Promise((resolve) => setTimeout(resolve, 60)));
  expect(getContacts()[0]?.lastMessage).toBe(preview);
});

test('the preview of the open chat is translated again when the app language changes', async () => {
  const image = { ...hello, content: JSON.stringify({ type: 'user_image', url: 'a.png' }) };
  const chat = { ...loaded, messages: [image] };
  const waitForPreview = async () => {
    await act(() => new Promise((resolve) => setTimeout(resolve, 60)));
    return getContacts()[0]?.lastMessage;
  };
  setContacts(() => [noa]);
  renderHook(() => useSyncContactLastMessage(chat, 'user', noa));
  const preview = await waitForPreview();
  await loadLanguage('ja');
  await act(() => i18n.changeLanguage('ja'));
  expect(await waitForPreview()).not.toBe(preview);
});
