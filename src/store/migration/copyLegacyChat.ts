import { hashTextToUuid } from '@/core/app/hashTextToUuid';
import { logger, reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import type { MessageRow } from '../db/schema';
import { sql } from '../db/sql';
import { insertMissingMessageRows } from '../messages/insertRows';
import { buildInCondition } from '../messages/queries';
import { messageToRow } from '../messages/rows';
import { runInNewTransaction, type RunningTransaction } from '../messages/sqlExecutor';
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
  const isCopiedNow = await runInNewTransaction(async (transaction) => {
    if (signal.aborted) return false;
    const isAlreadyCopied = await isChatCopied(transaction, chatId);
    if (isAlreadyCopied) return false;
    await storeLegacyMessages(transaction, chatId, messages);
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
async function isChatCopied(transaction: RunningTransaction, chatId: string): Promise<boolean> {
  const record = await transaction.first(
    sql`SELECT 1 FROM sync_meta WHERE chat_id = ${chatId} AND oldest_message_id IS NOT NULL`,
  );
  return Boolean(record);
}

/** Stores the messages, and marks the chat as copied. */
async function storeLegacyMessages(
  transaction: RunningTransaction,
  chatId: string,
  messages: LocalMessage[],
): Promise<void> {
  // The database accepts each id only once, so replace ids that messages of other chats already
  // have.
  const takenIds = await findIdsInOtherChats(transaction, chatId, messages);
  const newIds = new Map(takenIds.map((id) => [id, hashTextToUuid(`${chatId} ${id}`)]));
  const rows = messages.map((message) =>
    messageToRow(chatId, {
      ...replaceQuotedId(message, newIds),
      id: newIds.get(message.id) ?? message.id,
    }),
  );
  // If the database has a message with the same id, keep it, because it came from the server more
  // recently.
  await insertMissingMessageRows(transaction, rows);
  await markChatCopied(transaction, chatId, rows);
}

/** Returns the ids that this chat's messages share with messages of other chats. */
async function findIdsInOtherChats(
  transaction: RunningTransaction,
  chatId: string,
  messages: LocalMessage[],
): Promise<string[]> {
  const ids = messages.map(({ id }) => id);
  const taken = await transaction.all<{ id: string }>(
    sql`SELECT id FROM messages WHERE id ${buildInCondition(ids)} AND chat_id <> ${chatId}`,
  );
  return taken.map(({ id }) => id);
}

/** `rows` are the messages of the chat, oldest first. */
const markChatCopied = (
  transaction: RunningTransaction,
  chatId: string,
  rows: MessageRow[],
): Promise<void> =>
  transaction.run(
    sql`INSERT INTO sync_meta (chat_id, oldest_message_id, newest_message_id)
      VALUES (${chatId}, ${rows[0]!.id}, ${rows.at(-1)!.id})
      ON CONFLICT (chat_id) DO UPDATE SET oldest_message_id = excluded.oldest_message_id,
        newest_message_id = COALESCE(newest_message_id, excluded.newest_message_id)`,
  );
