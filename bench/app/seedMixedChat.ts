import type { ParsedMessageContent } from '@/model';
import { getDatabase } from '@/store/db/connection';
import { getAll } from '@/store/db/runSql';
import { MIXED_CHAT_ID } from './names';

const MESSAGE_COUNT = 1000;
const SECOND_MS = 1000;
/** An image of one pixel, so that only the bubble around it is measured. */
const ONE_PIXEL_IMAGE =
  'data:image/gif;base64,R0lGODlhAQABAIAAAP+cvgAAACH5BAAAAAAALAAAAAABAAEAAAICRAEAOw==';

const createMessageText = (number: number) => `Mixed number ${number}.`;

/**
 * Functions that each create the content of one kind of message. Successive messages use them in
 * turn.
 */
const MESSAGE_FACTORIES: ((number: number) => ParsedMessageContent)[] = [
  (number) => ({ type: 'text', content: createMessageText(number) }),
  (number) => ({ type: 'text', content: createMessageText(number) }),
  (number) => ({
    type: 'text',
    content: `${createMessageText(number)} ${'It was one of those evenings. '.repeat(3)}`,
  }),
  () => ({ type: 'user_image', imageUri: ONE_PIXEL_IMAGE, status: 'completed' }),
  () => ({ type: 'sticker', id: 'happy', name: 'Happy', image: ONE_PIXEL_IMAGE }),
  () => ({ type: 'sticker', id: 'happy', name: 'Happy', image: ONE_PIXEL_IMAGE }),
  (number) => ({
    type: 'voice_message',
    content: createMessageText(number),
    url: ONE_PIXEL_IMAGE,
    duration: 4,
  }),
  (number) => ({ type: 'text', content: createMessageText(number) }),
  (number) => ({ type: 'transfer', id: `transfer-${number}`, amount: 888, status: 'received' }),
  (number) => ({ type: 'text', content: createMessageText(number) }),
];

/** Fills a chat with messages of every kind. */
export async function seedMixedChat(): Promise<void> {
  const database = await getDatabase();
  const start = Date.now() - MESSAGE_COUNT * SECOND_MS;
  const rows = Array.from({ length: MESSAGE_COUNT }, (_, i) => ({
    id: `mixed-${i}`,
    role: i % 2 ? 'user' : 'assistant',
    content: JSON.stringify(MESSAGE_FACTORIES[i % MESSAGE_FACTORIES.length]!(i + 1)),
    createdAt: start + i * SECOND_MS,
  }));
  await database.run(
    `INSERT INTO messages (id, chat_id, role, content, created_at, sync_status)
      SELECT value ->> 'id', ?, value ->> 'role', value ->> 'content', value ->> 'createdAt', 'synced'
      FROM json_each(?)`,
    [MIXED_CHAT_ID, JSON.stringify(rows)],
  );
}

/** Returns all messages of the chat, oldest first. */
export const readMixedChatMessages = () =>
  getAll<{ id: string; role: string; content: string }>(
    'SELECT id, role, content FROM messages WHERE chat_id = ? ORDER BY created_at, id',
    [MIXED_CHAT_ID],
  );
