import { act, renderHook, waitFor } from '@testing-library/react-native';
import { i18n } from '@/core/i18n';
import { activeChatContactIdAtom, getContacts, setContacts, store } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { generateLastMessageInfo } from '@/roles';
import { MessageRepository } from '@/store';
import { startFreshDatabase } from '@/store/db/testing';
import { useLocalizedPreviews } from './localizedPreviews';
import { usePreviewsOfLeftChats } from './usePreviewsOfLeftChats';

const noa = { id: 'noa', name: 'Noa' } as Contact;
const content = JSON.stringify({ type: 'user_image' });
const picture: LocalMessage = { id: 'm', role: 'user', content, createdAt: 5 };
const getPreview = () => getContacts()[0]?.lastMessage;
const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 50)));

beforeEach(async () => {
  await act(() => i18n.changeLanguage('en'));
  await startFreshDatabase();
  await MessageRepository.insert('noa', picture);
  setContacts(() => [{ ...noa, ...generateLastMessageInfo(picture, undefined, noa) }]);
});

test('a change of language writes all previews anew that hold words of the app', async () => {
  renderHook(useLocalizedPreviews);
  await act(() => i18n.changeLanguage('ja'));
  await waitFor(() => expect(getPreview()).toBe('画像を送信しました'));
});

test('so does the next start, when the app ended before; what is newer elsewhere stays', async () => {
  const mika = { ...noa, id: 'mika', lastMessage: '[Voice] 5"', lastMessageType: 'user_voice' };
  await MessageRepository.insert('mika', { ...picture, id: 'n' });
  setContacts((contacts) => [...contacts, { ...mika, lastMessageTime: 6 }]);
  await act(() => i18n.changeLanguage('ja'));
  renderHook(useLocalizedPreviews);
  await waitFor(() => expect(getPreview()).toBe('画像を送信しました'));
  expect(getContacts()[1]?.lastMessage).toBe('[Voice] 5"');
});

test('it brings nothing back into a chat that was cleared', async () => {
  await MessageRepository.updateSyncMeta('noa', { clearMessagesTs: 6 });
  setContacts(() => [{ ...noa, lastMessage: '', lastMessageTime: 5 }]);
  renderHook(useLocalizedPreviews);
  await act(() => i18n.changeLanguage('ja'));
  await settle();
  expect(getPreview()).toBe('');
});

test('the answer to which the reader has not scrolled is in the list when the chat is left', async () => {
  renderHook(usePreviewsOfLeftChats);
  act(() => store.set(activeChatContactIdAtom, 'noa'));
  const answer = JSON.stringify({ type: 'text', content: 'Lovely!' });
  await MessageRepository.insert('noa', {
    id: 'a',
    role: 'assistant',
    content: answer,
    createdAt: 9,
  });
  act(() => store.set(activeChatContactIdAtom, null));
  await waitFor(() => expect(getPreview()).toBe('Lovely!'));
  // The widget on the home screen shows what roles have said.
  expect(getContacts()[0]?.lastAssistantMessage?.lastMessage).toBe('Lovely!');
});
