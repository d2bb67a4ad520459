import { logger } from '@/core/diagnostics';
import { getFirst, isDatabaseInitialized } from '@/store';

export interface StoredMessageAndChatCounts {
  isReady: boolean;
  messages: number;
  chats: number;
  /** The number of messages that the server has not received yet. */
  pending: number;
}

const UNKNOWN_COUNTS: StoredMessageAndChatCounts = {
  isReady: false,
  messages: 0,
  chats: 0,
  pending: 0,
};

const count = async (sql: string): Promise<number> =>
  (await getFirst<{ count: number }>(sql))?.count ?? 0;

/**
 * Counts the messages and chats in the database. Never rejects: if the database cannot be read, logs
 * the error and resolves to zeros.
 */
export async function countStoredMessagesAndChats(): Promise<StoredMessageAndChatCounts> {
  if (!isDatabaseInitialized()) return UNKNOWN_COUNTS;
  try {
    const [messages, chats, pending] = await Promise.all([
      count('SELECT COUNT(*) as count FROM messages'),
      count('SELECT COUNT(DISTINCT chat_id) as count FROM messages'),
      count("SELECT COUNT(*) as count FROM messages WHERE sync_status != 'synced'"),
    ]);
    return { isReady: true, messages, chats, pending };
  } catch (error) {
    logger.error('[Devtools] The message database cannot be read:', error);
    return UNKNOWN_COUNTS;
  }
}
