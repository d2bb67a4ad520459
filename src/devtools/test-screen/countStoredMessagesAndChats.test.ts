import { MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import { countStoredMessagesAndChats } from './countStoredMessagesAndChats';

test('counts all messages, chats, and messages that are not on the server', async () => {
  expect(await countStoredMessagesAndChats()).toMatchObject({ isReady: false, messages: 0 });
  await createTestDatabase();
  const insertMessage = (chatId: string, id: string, syncStatus: 'synced' | 'pending' | 'failed') =>
    MessageRepository.insert(chatId, { id, role: 'user', content: id, createdAt: 1, syncStatus });
  await insertMessage('one', 'a', 'synced');
  await insertMessage('one', 'b', 'pending');
  await insertMessage('two', 'c', 'failed');
  expect(await countStoredMessagesAndChats()).toEqual({
    isReady: true,
    messages: 3,
    chats: 2,
    pending: 2,
  });
});
