import { act, renderHook, waitFor } from '@testing-library/react-native';
import { abortAllRunningTasksOfChat, appEvents, EVENTS } from '@/core/events';
import { i18n } from '@/core/i18n';
import {
  activeChatContactIdAtom,
  atomStore,
  getContacts,
  setContacts,
  SyncStorage,
} from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact, type LocalMessage } from '@/model';
import { generateLastMessageInfo } from '@/roles';
import { MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import { migrateFromKVStore } from '@/store/migration';
import { refreshChatPreviews } from './refreshChatPreviews';
import { useUpdateChatPreviewTranslations } from './useUpdateChatPreviewTranslations';
import { useUpdateChatPreviewsToLastMessage } from './useUpdateChatPreviewsToLastMessage';

const noa = { id: 'noa', name: 'Noa' } as Contact;
const content = JSON.stringify({ type: 'user_image' });
const imageMessage: LocalMessage = { id: 'm', role: 'user', content, createdAt: 5 };
const getPreview = () => getContacts()[0]?.lastMessage;
const waitForUpdates = () => act(() => new Promise((resolve) => setTimeout(resolve, 50)));

beforeEach(async () => {
  await act(() => i18n.changeLanguage('en'));
  await createTestDatabase();
  await MessageRepository.insert('noa', imageMessage);
  setContacts(() => [{ ...noa, ...generateLastMessageInfo(imageMessage, undefined, noa) }]);
});

test('changing the language translates the previews that are not plain messages', async () => {
  renderHook(useUpdateChatPreviewTranslations);
  await act(() => i18n.changeLanguage('ja'));
  await waitFor(() => expect(getPreview()).toBe('画像を送信しました'));
});

test('previews are also translated after a restart, except those of messages that are not on this device', async () => {
  const mika = { ...noa, id: 'mika', lastMessage: '[Voice] 5"', lastMessageType: 'user_voice' };
  await MessageRepository.insert('mika', { ...imageMessage, id: 'n' });
  setContacts((contacts) => [...contacts, { ...mika, lastMessageTime: 6 }]);
  await act(() => i18n.changeLanguage('ja'));
  renderHook(useUpdateChatPreviewTranslations);
  await waitFor(() => expect(getPreview()).toBe('画像を送信しました'));
  expect(getContacts()[1]?.lastMessage).toBe('[Voice] 5"');
});

test('changing the language keeps the empty preview of a cleared chat', async () => {
  await MessageRepository.updateSyncMeta('noa', { clearMessagesTs: 6 });
  setContacts(() => [{ ...noa, lastMessage: '', lastMessageTime: 5 }]);
  renderHook(useUpdateChatPreviewTranslations);
  await act(() => i18n.changeLanguage('ja'));
  await waitForUpdates();
  expect(getPreview()).toBe('');
});

test('leaving a chat updates its preview with replies that the user has not scrolled to', async () => {
  renderHook(useUpdateChatPreviewsToLastMessage);
  act(() => atomStore.set(activeChatContactIdAtom, 'noa'));
  const answer = JSON.stringify({ type: 'text', content: 'Lovely!' });
  await MessageRepository.insert('noa', {
    id: 'a',
    role: 'assistant',
    content: answer,
    createdAt: 9,
  });
  act(() => atomStore.set(activeChatContactIdAtom, null));
  await waitFor(() => expect(getPreview()).toBe('Lovely!'));
  // The home-screen widget shows `lastAssistantMessage`, so this field must be updated, too.
  expect(getContacts()[0]?.lastAssistantMessage?.lastMessage).toBe('Lovely!');
});

test.each([
  ['the newest preview', []],
  ['another role has answered since', [{ id: 'kit', name: 'Kit', lastMessageTime: 90_000 }]],
  [
    'an announcement has arrived since',
    [{ id: OFFICIAL_ASSISTANT_ID, name: 'Helper', lastMessageTime: Date.now() }],
  ],
])('a preview is completed if the app was closed during a reply: %s', async (_, others) => {
  const reply = ['First', 'Last'].map((text, index): LocalMessage => {
    const action = JSON.stringify({ type: 'text', content: text });
    return { id: text, role: 'assistant', content: action, createdAt: 60_000 + index };
  });
  await MessageRepository.insertBatch('noa', reply);
  setContacts(() => [{ ...noa, ...generateLastMessageInfo(reply[0]) }, ...others]);
  renderHook(useUpdateChatPreviewsToLastMessage);
  await waitFor(() => expect(getPreview()).toBe('Last'));
});

test('a chat that is cleared while its messages are being read keeps its empty preview', async () => {
  setContacts(() => [{ ...noa, lastMessage: 'Hi', lastMessageTime: 1, lastMessageType: 'text' }]);
  const refreshing = refreshChatPreviews(() => true);
  abortAllRunningTasksOfChat('noa');
  setContacts(() => [{ ...noa, lastMessage: '', lastMessageTime: 1 }]);
  await refreshing;
  expect(getPreview()).toBe('');
});

test('previews are translated after the messages of an earlier app version are copied', async () => {
  await createTestDatabase();
  // The chats are copied into the database in the order of the contacts. Put Mika first, so that
  // Noa's messages are still missing when the hook runs for the first time.
  setContacts((contacts) => [{ id: 'mika', name: 'Mika' } as Contact, ...contacts]);
  ['mika', 'noa'].forEach((id) =>
    SyncStorage.setItem(`chat:${id}`, JSON.stringify([{ ...imageMessage, id: `${id}-image` }])),
  );
  await act(() => i18n.changeLanguage('ja'));
  const copying = migrateFromKVStore(undefined, false);
  renderHook(useUpdateChatPreviewTranslations);
  await copying;
  act(() => void appEvents.emit(EVENTS.KV_MIGRATION_COMPLETED));
  await waitFor(() => expect(getContacts()[1]?.lastMessage).toBe('画像を送信しました'));
});
