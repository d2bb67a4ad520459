import { getChatSignal } from '@/core/events';
import { STORAGE_KEYS, getGroupById, groupsAtom, atomStore, SyncStorage } from '@/core/state';
import type { ChatGroup } from '@/model';
import { toast } from '@/platform/toast';
import { addUnreadCount, getUnreadCount } from '@/roles/unread';
import { mockApi } from '@/session/testing';
import { closeDatabase, MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import { ChatController } from '../../session/ChatController';
import { recordPendingReply } from '../../session/replies/pendingReplies';
import { getDueReplies } from '../../session/replies/replyAttempts';
import { testGroup } from '../records/testing';
import { GREETING_TRIGGER_MESSAGE } from '../session/greetingPrompt';
import { clearGroupHistory } from './clearGroupHistory';

jest.mock('expo-router', () => ({ router: {} }));

const CLEAR = 'POST /v1/chat/conversations/manage/clear';
const said = { id: 'said', role: 'user' as const, content: 'Bread?', createdAt: 5 };
const group: ChatGroup = {
  ...testGroup,
  lastMessageI18n: { key: '[图片]' },
  lastMessageTime: 5,
  lastMessageRole: 'user',
};

async function open(changes: Partial<ChatGroup> = {}) {
  const now = { ...group, ...changes };
  const chatId = now.cid || now.id;
  atomStore.set(groupsAtom, [now]);
  await MessageRepository.insert(chatId, said);
  const chat = new ChatController(chatId);
  chat.open();
  chat.setMessages([said]);
  addUnreadCount('local', 2);
  const countStored = () => MessageRepository.getCount(chatId);
  return { chat, chatId, countStored, signal: getChatSignal(chatId) };
}

afterEach(closeDatabase);

beforeEach(async () => {
  jest.clearAllMocks();
  await createTestDatabase();
  SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
});

test.each([
  ['the server returns the time of the clear', {}, { body: { clearMessagesTs: 9 } }, 9],
  ['the server does not know the group', { cid: '' }, {}, expect.any(Number)],
])('a cleared chat stays empty if %s', async (_, changes, answer, time) => {
  const calls = mockApi({ [CLEAR]: answer });
  const { chat, chatId, countStored, signal } = await open(changes);
  recordPendingReply(chatId, [GREETING_TRIGGER_MESSAGE]);
  expect(await clearGroupHistory('local')).toBe(true);
  expect(getDueReplies(chatId, [GREETING_TRIGGER_MESSAGE])).toEqual([]);

  expect(calls).toHaveLength('cid' in changes ? 0 : 1);
  expect(signal.aborted).toBe(true);
  expect(chat.getView().messages).toEqual([]);
  expect(await countStored()).toBe(0);
  expect((await MessageRepository.getSyncMeta(chatId))?.clearMessagesTs).toEqual(time);
  expect(getUnreadCount('local')).toBe(0);
  const cleared = getGroupById('local')!;
  expect(cleared.clearMessagesTs).toEqual(time);
  expect(Object.keys(cleared).filter((field) => field.startsWith('lastMessage'))).toEqual([]);
  chat.close();
});

test('if the server fails, the messages stay on the device and an error is shown', async () => {
  expectLogs('[group] clearGroupHistory');
  mockApi({ [CLEAR]: { status: 503 } });
  const { chat, countStored, signal } = await open();
  expect(await clearGroupHistory('local')).toBe(false);
  expect(toast.error).toHaveBeenCalledTimes(1);
  expect(signal.aborted).toBe(false);
  expect(chat.getView().messages).toEqual([said]);
  expect(await countStored()).toBe(1);
  expect(getGroupById('local')).toEqual(group);
  chat.close();
});

test('a reply that arrives while the server clears the chat is deleted there, too', async () => {
  const deletions: string[] = [];
  mockApi({
    [CLEAR]: async () => {
      await MessageRepository.insert('conversation', { ...said, id: 'reply', createdAt: 10 });
      return { body: { clearMessagesTs: 9 } };
    },
    'DELETE /v1/chat/messages/manage/batch': (body) => {
      deletions.push(...JSON.parse(body as string).clientMessageIds);
      return {};
    },
  });
  const { chat, countStored } = await open();
  expect(await clearGroupHistory('local')).toBe(true);
  await new Promise((resolve) => setTimeout(resolve, 10));
  expect(deletions).toEqual(['reply']);
  expect(await countStored()).toBe(0);
  chat.close();
});

test('an error is shown if the time of the clear cannot be stored', async () => {
  mockApi({ [CLEAR]: { body: { clearMessagesTs: 9 } } });
  const { chat } = await open();
  expectLogs('[group] clearGroupHistory: Error: disk full');
  jest.spyOn(MessageRepository, 'updateSyncMeta').mockRejectedValueOnce(new Error('disk full'));
  expect(await clearGroupHistory('local')).toBe(false);
  expect(toast.error).toHaveBeenCalledTimes(1);
  chat.close();
});
