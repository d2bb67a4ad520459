import { API_STORAGES } from '@/core/app';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { Contact } from '@/model';
import { getDatabase } from '@/store/db/connection';
import { getAll, getFirst } from '@/store/db/runSql';
import { migrateSchema } from '@/store/db/migrateSchema';
import { LONG_CHAT_ID, LONG_CHAT_ROLE_NAME, MIXED_CHAT_ID, MIXED_CHAT_ROLE_NAME } from './names';
import { seedMixedChat } from './seedMixedChat';

const CHAT_COUNT = 200;
const MESSAGE_COUNT = 100_000;
const MINUTE_MS = 60_000;

export interface Account {
  userId: string;
  accessToken: string;
  refreshToken: string;
}

/** Stores the data of a signed-in user with many messages, in the app's own format. */
export async function seed({ userId, accessToken, refreshToken }: Account): Promise<void> {
  await seedMessages();
  await seedMixedChat();
  const now = Date.now();
  const roles = Array.from({ length: CHAT_COUNT }, (_, i): Contact => ({
    id: `chat-${i}`,
    name: i === 0 ? LONG_CHAT_ROLE_NAME : `Role ${i}`,
    // The app only fetches the theme of the bubbles for chats with an id on the server, so this
    // chat needs an id.
    cid: i === 0 ? LONG_CHAT_ID : undefined,
    lastMessage: 'What was said last',
    lastMessageRole: 'user',
    lastMessageType: 'text',
    lastMessageTime: now - i * MINUTE_MS,
  }));
  roles.splice(1, 0, {
    ...roles[1]!,
    id: MIXED_CHAT_ID,
    name: MIXED_CHAT_ROLE_NAME,
    cid: MIXED_CHAT_ID,
  });
  const stored = {
    [STORAGE_KEYS.CONTACTS]: JSON.stringify(roles),
    [STORAGE_KEYS.USER_ID]: userId,
    [STORAGE_KEYS.LANGUAGE]: 'en',
    [STORAGE_KEYS.DB_MIGRATED]: 'true',
    [API_STORAGES.ACCESS_TOKEN]: accessToken,
    [API_STORAGES.REFRESH_TOKEN]: refreshToken,
  };
  Object.entries(stored).forEach(([key, text]) => SyncStorage.setItem(key, text));
}

/**
 * Stores the messages of all chats. One message in ten belongs to the first chat. The remaining
 * messages alternate between the other chats, as if the user switched between them.
 */
async function seedMessages(): Promise<void> {
  const database = await getDatabase();
  await migrateSchema(database);
  await database.run(
    `INSERT INTO messages (id, chat_id, role, content, created_at, sync_status)
      WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?)
      SELECT lower(hex(randomblob(16))),
        'chat-' || iif(i % 10 = 0, 0, 1 + i % ?),
        iif(i % 20 < 10, 'user', 'assistant'),
        iif(i % 20 < 10, 'What people write, number ' || i,
          json_object('type', 'text', 'content', 'What a role answers, number ' || i)),
        ? + i * 1000, 'synced'
      FROM n`,
    [MESSAGE_COUNT, CHAT_COUNT - 1, Date.now() - MESSAGE_COUNT * 1000],
  );
}

/** Returns the newest messages of the longest chat, as many as the app loads when a chat opens. */
export const readNewestLongChatMessages = () =>
  getAll<{ id: string; role: string; content: string }>(
    `SELECT * FROM messages WHERE chat_id = 'chat-0' ORDER BY created_at DESC, id DESC LIMIT 20`,
  );

export async function countMessages(pattern: string): Promise<number> {
  const row = await getFirst<{ count: number }>(
    'SELECT count(*) AS count FROM messages WHERE content LIKE ?',
    [pattern],
  );
  return row?.count ?? 0;
}
