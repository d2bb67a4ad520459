import { logger, reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import type { DatabaseConnection } from '@/platform/database';
import { withTransaction } from '../db/connection';
import type { MessageRow } from '../db/schema';
import { sql } from '../db/sql';
import { buildInsertStatements } from '../messages/insertStatements';
import { buildInCondition } from '../messages/queries';
import { messageToRow } from '../messages/rows';
import { hashTextToUuid } from './hashTextToUuid';
import { convertLegacyMessages, getChatByIdSync_INTERNAL, replaceQuotedId } from './legacyChats';

/**
 * Copies a chat from the key-value store into the database. Does nothing if the chat was copied
 * before or `signal` is aborted.
 */
export async function copyLegacyChat(chatId: string, signal: AbortSignal): Promise<void> {
  const messages = readLegacyMessages(chatId);
  if (!messages.length) {
    logger.log(`[Migration] Chat ${chatId} has no messages, skipping`);
    return;
  }
  logger.log(`[Migration] Migrating chat ${chatId} with ${messages.length} messages`);
  const start = Date.now();
  const isCopiedNow = await withTransaction(async (connection) => {
    if (signal.aborted) return false;
    const isAlreadyCopied = await isChatCopied(connection, chatId);
    if (isAlreadyCopied) return false;
    await storeLegacyMessages(connection, chatId, messages);
    return true;
  });
  if (!isCopiedNow) return;
  logger.log(`[Migration] Chat ${chatId} migrated successfully take ${Date.now() - start}ms`);
}

/**
 * Reads a chat from the key-value store, oldest message first. If the chat is corrupt, returns no
 * messages, so that the other chats can still be copied.
 */
export const readLegacyMessages = (chatId: string): LocalMessage[] =>
  convertLegacyMessages(chatId, readLegacyChat(chatId));

function readLegacyChat(chatId: string): LocalMessage[] {
  try {
    return getChatByIdSync_INTERNAL(chatId);
  } catch {
    // Do not log the parser's error, which quotes the user's messages.
    const error = new Error('The legacy chat is not valid JSON');
    reportError(error, { module: 'Migration', operation: 'readLegacyChat', chatId });
    return [];
  }
}

/**
 * Whether a chat was copied before. If so, `markChatCopied` has set `oldest_message_id`. No other
 * code sets this column.
 */
async function isChatCopied(connection: DatabaseConnection, chatId: string): Promise<boolean> {
  const record = await connection.first(
    'SELECT 1 FROM sync_meta WHERE chat_id = ? AND oldest_message_id IS NOT NULL',
    [chatId],
  );
  return Boolean(record);
}

/** Stores the messages, and marks the chat as copied. */
async function storeLegacyMessages(
  connection: DatabaseConnection,
  chatId: string,
  messages: LocalMessage[],
): Promise<void> {
  // The database accepts each id only once, so replace ids that messages of other chats already
  // have.
  const takenIds = await findIdsInOtherChats(connection, chatId, messages);
  const newIds = new Map(takenIds.map((id) => [id, hashTextToUuid(`${chatId} ${id}`)]));
  const rows = messages.map((message) =>
    messageToRow(chatId, {
      ...replaceQuotedId(message, newIds),
      id: newIds.get(message.id) ?? message.id,
    }),
  );
  // If the database has a message with the same id, keep it, because it came from the server more
  // recently.
  for (const { text, params } of buildInsertStatements(rows)) await connection.run(text, params);
  await markChatCopied(connection, chatId, rows);
}

/** Returns the ids that this chat's messages share with messages of other chats. */
async function findIdsInOtherChats(
  connection: DatabaseConnection,
  chatId: string,
  messages: LocalMessage[],
): Promise<string[]> {
  const ids = messages.map(({ id }) => id);
  const query = sql`SELECT id FROM messages WHERE id ${buildInCondition(ids)} AND chat_id <> ${chatId}`;
  const taken = await connection.all<{ id: string }>(query.text, query.params);
  return taken.map(({ id }) => id);
}

/** `rows` are the messages of the chat, oldest first. */
async function markChatCopied(
  connection: DatabaseConnection,
  chatId: string,
  rows: MessageRow[],
): Promise<void> {
  await connection.run(
    `INSERT INTO sync_meta (chat_id, oldest_message_id, newest_message_id) VALUES (?, ?, ?)
      ON CONFLICT (chat_id) DO UPDATE SET oldest_message_id = excluded.oldest_message_id,
        newest_message_id = COALESCE(newest_message_id, excluded.newest_message_id)`,
    [chatId, rows[0]!.id, rows.at(-1)!.id],
  );
}
