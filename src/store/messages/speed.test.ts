import { testDatabaseSettings, type SqlValue } from '@/platform/database/testing';
import { getAll } from '../db/runSql';
import { createTestDatabase } from '../db/testing';
import { MessageRepository } from './MessageRepository';

const CHAT = 'chat';

beforeAll(async () => {
  await createTestDatabase();
  for (let start = 0; start < 20_000; start += 1000) {
    await MessageRepository.insertBatch(
      CHAT,
      Array.from({ length: 1000 }, (_, i) => ({
        id: `m${start + i}`,
        role: 'user',
        content: 'words',
        createdAt: start + i + 1,
        syncStatus: 'synced',
      })),
    );
  }
});

/** Returns the indexes that SQLite uses for the statements of a read. */
async function explain(read: () => Promise<unknown>): Promise<string> {
  const statements: { sql: string; params: readonly SqlValue[] }[] = [];
  testDatabaseSettings.beforeStatement = (sql, params) => statements.push({ sql, params });
  await read().finally(() => {
    testDatabaseSettings.beforeStatement = null;
  });
  const plans: string[] = [];
  for (const { sql, params } of statements) {
    const steps = await getAll<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`, params);
    const search = steps.find(({ detail }) => /^(SEARCH|SCAN) messages/.test(detail));
    plans.push(search?.detail.replace(/^.*INDEX (\w+) /, '$1 ') ?? 'none');
  }
  return plans.join('; ');
}

it.each<[string, () => Promise<unknown>, string]>([
  [
    'the newest page',
    () => MessageRepository.getMessages(CHAT),
    'idx_chat_created (chat_id=? AND created_at>?)',
  ],
  [
    'the page before a message',
    () => MessageRepository.getMessages(CHAT, { beforeId: 'm500' }),
    'idx_chat_created (chat_id=? AND created_at>? AND created_at<?)',
  ],
  [
    'a window',
    () => MessageRepository.getMessageWindow(CHAT, 'm500'),
    'sqlite_autoindex_messages_1 (id=?); ' +
      'idx_chat_created (chat_id=? AND created_at>? AND created_at<?); ' +
      'idx_chat_created (chat_id=? AND created_at>?)',
  ],
  [
    'a search by words',
    () => MessageRepository.searchMessages(CHAT, 'words'),
    'idx_chat_created (chat_id=? AND created_at>?)',
  ],
  [
    'a kind of message',
    () => MessageRepository.getGiftMessages(CHAT),
    'idx_chat_action_type_created (chat_id=? AND <expr>=? AND created_at>?)',
  ],
  [
    'a member of a group',
    () => MessageRepository.getMemberMessages(CHAT, { senderIds: ['a'] }),
    'idx_chat_group_sender_created (chat_id=? AND role=? AND <expr>=? AND created_at>?)',
  ],
  [
    "the user's own messages",
    () => MessageRepository.getMemberMessages(CHAT, { isCurrentUser: true }),
    'idx_chat_user_created (chat_id=? AND created_at>?)',
  ],
  [
    'the newest message of a role',
    () => MessageRepository.getLatestByRole(CHAT, 'user'),
    'idx_chat_created (chat_id=?)',
  ],
  [
    'the days of a chat',
    () => MessageRepository.getChatDateTargets(CHAT),
    'idx_chat_created (chat_id=? AND created_at>?)',
  ],
  [
    'quotes without their message',
    () => MessageRepository.getBrokenQuoteMessages(CHAT, ['m1']),
    'idx_chat_broken_quotes (chat_id=?)',
  ],
  [
    'pending messages of a chat',
    () => MessageRepository.getPendingMessages(CHAT),
    'idx_chat_sync (chat_id=? AND sync_status=?)',
  ],
  [
    'failed messages',
    () => MessageRepository.getFailedMessages(),
    'idx_sync_status (sync_status=?)',
  ],
])('uses an index to read %s', async (_, read, expected) => {
  expect(await explain(read)).toBe(expected);
});

it('reads a window at the end of a long chat as fast as at its start', async () => {
  const measureFastest = async (id: string) => {
    const times: number[] = [];
    for (let i = 0; i < 30; i += 1) {
      const start = performance.now();
      await MessageRepository.getMessageWindow(CHAT, id);
      times.push(performance.now() - start);
    }
    return Math.min(...times);
  };
  expect(await measureFastest('m19900')).toBeLessThan(3 * (await measureFastest('m100')));
});
