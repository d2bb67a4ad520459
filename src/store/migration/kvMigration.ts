import { logger, reportError } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { getContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import type { DatabaseConnection } from '@/platform/database';
import { withTransaction } from '../db/connection';
import type { MessageRow } from '../db/schema';
import { sql } from '../db/sql';
import { buildInsertStatements } from '../messages/insertStatements';
import { buildInCondition } from '../messages/queries';
import { messageToRow } from '../messages/rows';
import { getChatByIdSync_INTERNAL, repairLegacyMessages } from './legacyChats';
import { createStableId } from './createStableId';

/**
 * The progress of copying the chats of earlier app versions ("legacy chats") from the key-value store
 * into the database.
 */
export interface KVMigrationProgress {
  totalChats: number;
  completedChats: number;
  currentChat: string | null;
  status: 'idle' | 'running' | 'completed' | 'failed';
  error?: string;
}

const INITIAL_PROGRESS: KVMigrationProgress = {
  totalChats: 0,
  completedChats: 0,
  currentChat: null,
  status: 'idle',
};

let progress = INITIAL_PROGRESS;
/** The chats that were copied since the app started. */
const copiedChatIds = new Set<string>();

export const getMigrationProgress = (): KVMigrationProgress => ({ ...progress });

export const isMigrated = (): boolean => SyncStorage.getItem(STORAGE_KEYS.DB_MIGRATED) === 'true';

/**
 * Whether the legacy messages of a chat (messages from early app versions) are in the database, so
 * that they can be uploaded.
 */
export const isChatMigrated = (chatId: string): boolean =>
  isMigrated() || copiedChatIds.has(chatId);

/** Makes the next start copy the legacy chats again. Call this when the message database is deleted. */
export function resetMigrationFlag(): void {
  SyncStorage.removeItem(STORAGE_KEYS.DB_MIGRATED);
  copiedChatIds.clear();
  progress = INITIAL_PROGRESS;
}

/**
 * Copies the legacy chats into the database. If one chat fails, copies the remaining chats before
 * rejecting. The next call copies only the missing chats.
 */
export async function migrateFromKVStore(
  onProgress?: (progress: KVMigrationProgress) => void,
  skipIfMigrated = true,
): Promise<void> {
  if (skipIfMigrated && isMigrated()) {
    logger.log('[Migration] Already migrated, skipping');
    return;
  }
  const signal = getSessionSignal();
  const chatIds = getContacts().map(({ id }) => id);
  const report = (changes: Partial<KVMigrationProgress>) => {
    progress = { ...progress, ...changes };
    onProgress?.(getMigrationProgress());
  };
  if (!chatIds.length) {
    logger.log('[Migration] No chats to migrate');
    SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
    return;
  }

  progress = INITIAL_PROGRESS;
  report({ totalChats: chatIds.length, status: 'running' });
  logger.log(`[Migration] Starting migration of ${chatIds.length} chats`);
  const failures: unknown[] = [];
  for (const chatId of chatIds) {
    report({ currentChat: chatId });
    try {
      await copyChat(chatId, signal);
      copiedChatIds.add(chatId);
    } catch (error) {
      failures.push(error);
    }
    if (signal.aborted) return;
    report({ completedChats: copiedChatIds.size });
  }
  if (failures.length > 0) {
    const [error] = failures;
    report({ status: 'failed', error: error instanceof Error ? error.message : 'Unknown error' });
    logger.error('[Migration] Migration failed:', error);
    throw error;
  }
  SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
  report({ status: 'completed', currentChat: null });
  logger.log('[Migration] Migration completed successfully');
}

/** Returns the legacy messages that are not in the database yet, to save them before a sign-out. */
export const readUncopiedRows = (): MessageRow[] =>
  getContacts()
    .filter(({ id }) => !isChatMigrated(id))
    .flatMap(({ id }) =>
      repairLegacyMessages(id, readLegacyChat(id)).map((message) => messageToRow(id, message)),
    );

async function copyChat(chatId: string, signal: AbortSignal): Promise<void> {
  const messages = repairLegacyMessages(chatId, readLegacyChat(chatId));
  if (!messages.length) {
    logger.log(`[Migration] Chat ${chatId} has no messages, skipping`);
    return;
  }
  logger.log(`[Migration] Migrating chat ${chatId} with ${messages.length} messages`);
  const start = Date.now();
  await withTransaction(async (connection) => {
    if (signal.aborted) return;
    const isAlreadyCopied = await isChatCopied(connection, chatId);
    if (!isAlreadyCopied) await storeMessages(connection, chatId, messages);
  });
  logger.log(`[Migration] Chat ${chatId} migrated successfully take ${Date.now() - start}ms`);
}

/** Returns an empty list if the stored chat is invalid, so that the migration can be completed. */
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
 * Whether a chat was copied before. A copied chat has a value in the field `oldest_message_id`,
 * which only this migration sets.
 */
const isChatCopied = async (connection: DatabaseConnection, chatId: string): Promise<boolean> =>
  Boolean(
    await connection.first(
      'SELECT 1 FROM sync_meta WHERE chat_id = ? AND oldest_message_id IS NOT NULL',
      [chatId],
    ),
  );

async function storeMessages(
  connection: DatabaseConnection,
  chatId: string,
  messages: LocalMessage[],
): Promise<void> {
  const takenIds = await findIdsInOtherChats(connection, chatId, messages);
  const rows = messages.map((message) =>
    messageToRow(
      chatId,
      takenIds.has(message.id)
        ? { ...message, id: createStableId(`${chatId} ${message.id}`) }
        : message,
    ),
  );
  // If the database has a message with the same id, keep it, because it came from the server more
  // recently.
  for (const { text, params } of buildInsertStatements(rows)) await connection.run(text, params);
  await connection.run(
    `INSERT INTO sync_meta (chat_id, oldest_message_id, newest_message_id) VALUES (?, ?, ?)
      ON CONFLICT (chat_id) DO UPDATE SET oldest_message_id = excluded.oldest_message_id,
        newest_message_id = COALESCE(newest_message_id, excluded.newest_message_id)`,
    [chatId, rows[0]!.id, rows.at(-1)!.id],
  );
}

/** Returns the ids that messages in other chats already use. */
async function findIdsInOtherChats(
  connection: DatabaseConnection,
  chatId: string,
  messages: LocalMessage[],
): Promise<Set<string>> {
  const ids = buildInCondition(messages.map(({ id }) => id));
  const query = sql`SELECT id FROM messages WHERE id ${ids} AND chat_id <> ${chatId}`;
  const taken = await connection.all<{ id: string }>(query.text, query.params);
  return new Set(taken.map(({ id }) => id));
}
