import { logger, reportError } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { getContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import type { Connection } from '@/platform/database';
import { withTransaction } from '../db/connection';
import type { MessageRow } from '../db/schema';
import { sql } from '../db/sql';
import { oneOf } from '../messages/queries';
import { messageToRow } from '../messages/rows';
import { additions } from '../messages/upserts';
import { getChatByIdSync_INTERNAL, normalizeLegacyMessages } from './legacyChats';
import { stableId } from './stableId';

/** How far the copy of the old chats into the database has come. */
export interface KVMigrationProgress {
  totalChats: number;
  completedChats: number;
  currentChat: string | null;
  status: 'idle' | 'running' | 'completed' | 'failed';
  error?: string;
}

const IDLE: KVMigrationProgress = {
  totalChats: 0,
  completedChats: 0,
  currentChat: null,
  status: 'idle',
};

let progress = IDLE;
/** Those copied since the app started. */
const copiedChatIds = new Set<string>();

export const getMigrationProgress = (): KVMigrationProgress => ({ ...progress });

export const isMigrated = (): boolean => SyncStorage.getItem(STORAGE_KEYS.DB_MIGRATED) === 'true';

/** Whether a chat's old history is in the database, so that the chat may be written and sent. */
export const isChatMigrated = (chatId: string): boolean =>
  isMigrated() || copiedChatIds.has(chatId);

/** Called when the message database is made anew. */
export function resetMigrationFlag(): void {
  SyncStorage.removeItem(STORAGE_KEYS.DB_MIGRATED);
  copiedChatIds.clear();
  progress = IDLE;
}

/** Copies the chats of earlier versions into the database. An interrupted copy goes on later. */
export async function migrateFromKVStore(
  onProgress?: (progress: KVMigrationProgress) => void,
  skipIfMigrated = true,
): Promise<void> {
  if (skipIfMigrated && isMigrated()) {
    logger.log('[Migration] Already migrated, skipping');
    return;
  }
  const session = getSessionSignal();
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

  progress = IDLE;
  report({ totalChats: chatIds.length, status: 'running' });
  logger.log(`[Migration] Starting migration of ${chatIds.length} chats`);
  const failures: unknown[] = [];
  for (const chatId of chatIds) {
    report({ currentChat: chatId });
    // The other chats do not wait for one that fails.
    await copyChat(chatId, session).then(
      () => copiedChatIds.add(chatId),
      (error: unknown) => failures.push(error),
    );
    if (session.aborted) return;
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

/** What the database has not taken of the old chats, for an account that signs out. */
export const readUncopiedChats = (): MessageRow[] =>
  getContacts()
    .filter(({ id }) => !isChatMigrated(id))
    .flatMap(({ id }) =>
      normalizeLegacyMessages(id, readLegacyChat(id)).map((message) => messageToRow(id, message)),
    );

async function copyChat(chatId: string, session: AbortSignal): Promise<void> {
  const messages = normalizeLegacyMessages(chatId, readLegacyChat(chatId));
  if (!messages.length) {
    logger.log(`[Migration] Chat ${chatId} has no messages, skipping`);
    return;
  }
  logger.log(`[Migration] Migrating chat ${chatId} with ${messages.length} messages`);
  const start = Date.now();
  await withTransaction(async (connection) => {
    if (!session.aborted && !(await isCopied(connection, chatId))) {
      await store(connection, chatId, messages);
    }
  });
  logger.log(`[Migration] Chat ${chatId} migrated successfully take ${Date.now() - start}ms`);
}

/** A list that cannot be read will not be readable later; the other chats must not wait for it. */
function readLegacyChat(chatId: string): LocalMessage[] {
  try {
    return getChatByIdSync_INTERNAL(chatId);
  } catch {
    // The parser's own error would quote what was written.
    const error = new Error('The old chat is no JSON');
    reportError(error, { module: 'Migration', operation: 'readLegacyChat', chatId });
    return [];
  }
}

/** Only this copy sets a chat's oldest message. */
const isCopied = async (connection: Connection, chatId: string): Promise<boolean> =>
  Boolean(
    await connection.first(
      'SELECT 1 FROM sync_meta WHERE chat_id = ? AND oldest_message_id IS NOT NULL',
      [chatId],
    ),
  );

async function store(
  connection: Connection,
  chatId: string,
  messages: LocalMessage[],
): Promise<void> {
  const takenIds = await findTakenIds(connection, chatId, messages);
  const rows = messages.map((message) =>
    messageToRow(
      chatId,
      takenIds.has(message.id) ? { ...message, id: stableId(`${chatId} ${message.id}`) } : message,
    ),
  );
  // What a page from the server has brought meanwhile is newer.
  for (const { text, params } of additions(rows)) await connection.run(text, params);
  await connection.run(
    `INSERT INTO sync_meta (chat_id, oldest_message_id, newest_message_id) VALUES (?, ?, ?)
      ON CONFLICT (chat_id) DO UPDATE SET oldest_message_id = excluded.oldest_message_id,
        newest_message_id = COALESCE(newest_message_id, excluded.newest_message_id)`,
    [chatId, rows[0]!.id, rows.at(-1)!.id],
  );
}

/** Ids of the messages that other chats use. */
async function findTakenIds(
  connection: Connection,
  chatId: string,
  messages: LocalMessage[],
): Promise<Set<string>> {
  const ids = oneOf(messages.map(({ id }) => id));
  const query = sql`SELECT id FROM messages WHERE id ${ids} AND chat_id <> ${chatId}`;
  const taken = await connection.all<{ id: string }>(query.text, query.params);
  return new Set(taken.map(({ id }) => id));
}
