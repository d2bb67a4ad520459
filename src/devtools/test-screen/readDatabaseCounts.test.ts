import { MessageRepository } from '@/store';
import { startFreshDatabase } from '@/store/db/testing';
import { readDatabaseCounts } from './readDatabaseCounts';

test('counts every message, and as waiting whatever the server lacks', async () => {
  expect(await readDatabaseCounts()).toMatchObject({ isReady: false, messages: 0 });
  await startFreshDatabase();
  const add = (chatId: string, id: string, syncStatus: 'synced' | 'pending' | 'failed') =>
    MessageRepository.insert(chatId, { id, role: 'user', content: id, createdAt: 1, syncStatus });
  await add('one', 'a', 'synced');
  await add('one', 'b', 'pending');
  await add('two', 'c', 'failed');
  expect(await readDatabaseCounts()).toEqual({ isReady: true, messages: 3, chats: 2, pending: 2 });
});
