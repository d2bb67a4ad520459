import { logger } from '@/core/diagnostics';
import { createChildAbortController, getSessionSignal } from '@/core/events';
import { getContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { MessageRow } from '../db/schema';
import { messageToRow } from '../messages/rows';
import { copyLegacyChat, readLegacyMessages } from './copyLegacyChat';

/*
 * Copies the chats of early app versions ("legacy chats") from the key-value store into the
 * database. In this file, "migrated" means copied to the database, not uploaded to the server. The
 * upload follows later (`HistoryUpload`).
 */

export interface KVMigrationProgress {
  totalChats: number;
  /** The number of chats that this and earlier runs have copied. */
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

/**
 * The state of copying the legacy chats into the database. When the database is deleted, a new
 * object replaces this one.
 */
class LegacyChatMigration {
  private readonly controller = createChildAbortController(getSessionSignal());
  /** Aborted when the session ends or the database is deleted. */
  readonly signal = this.controller.signal;
  /** Ids of the chats that were copied since the app was started. */
  readonly copiedChatIds = new Set<string>();
  progress = INITIAL_PROGRESS;

  abort(): void {
    this.controller.abort();
  }
}

let currentMigration = new LegacyChatMigration();

export const getMigrationProgress = (): KVMigrationProgress => ({ ...currentMigration.progress });

/** Whether all legacy chats are in the database. */
export const isMigrated = (): boolean => SyncStorage.getItem(STORAGE_KEYS.DB_MIGRATED) === 'true';

/**
 * Whether the chat's messages from earlier app versions are in the database. While this is false,
 * the chat must not be uploaded, because these messages would be missing on the server.
 */
export const isChatMigrated = (chatId: string): boolean =>
  isMigrated() || currentMigration.copiedChatIds.has(chatId);

/**
 * Call this when the message database is deleted. Stops the copying into the old database, and lets
 * `migrateFromKVStore` copy all chats into the new one.
 */
export function resetMigrationFlag(): void {
  currentMigration.abort();
  currentMigration = new LegacyChatMigration();
  SyncStorage.removeItem(STORAGE_KEYS.DB_MIGRATED);
}

/**
 * Copies the chats of earlier app versions into the database. Skips chats that are already there,
 * so calling this function twice does no harm.
 *
 * Rejects if a chat cannot be copied, but copies all others first. Resolves early if the user signs
 * out or the database is deleted, so call `isMigrated` to find out whether all chats are copied.
 */
export async function migrateFromKVStore(
  onProgress?: (progress: KVMigrationProgress) => void,
  skipIfMigrated = true,
): Promise<void> {
  if (skipIfMigrated && isMigrated()) {
    logger.log('[Migration] Already migrated, skipping');
    return;
  }
  const chatIds = getContacts().map(({ id }) => id);
  if (!chatIds.length) {
    // Each legacy chat belongs to a contact. The contacts are already loaded, so an empty list
    // means that there are no legacy chats.
    logger.log('[Migration] No chats to migrate');
    SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
    return;
  }

  const migration = currentMigration;
  migration.progress = INITIAL_PROGRESS;
  const report = (changes: Partial<KVMigrationProgress>) => {
    migration.progress = { ...migration.progress, ...changes };
    onProgress?.(migration.progress);
  };
  report({ totalChats: chatIds.length, status: 'running' });
  logger.log(`[Migration] Starting migration of ${chatIds.length} chats`);
  const outcome = await copyChats(chatIds, migration, report);
  if (outcome.kind === 'aborted') return;
  if (outcome.kind === 'failed') {
    const { error } = outcome;
    report({ status: 'failed', error: error instanceof Error ? error.message : 'Unknown error' });
    logger.error('[Migration] Migration failed:', error);
    throw error;
  }
  SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
  report({ status: 'completed', currentChat: null });
  logger.log('[Migration] Migration completed successfully');
}

type CopyOutcome =
  | { kind: 'copied' }
  /** The user has signed out, or the database was deleted. */
  | { kind: 'aborted' }
  /** Some chats could not be copied. `error` is the first error. */
  | { kind: 'failed'; error: unknown };

/** Copies the chats one after another. Continues with the next chat if one fails. Never rejects. */
async function copyChats(
  chatIds: string[],
  { signal, copiedChatIds }: LegacyChatMigration,
  report: (changes: Partial<KVMigrationProgress>) => void,
): Promise<CopyOutcome> {
  let failure: CopyOutcome | undefined;
  for (const chatId of chatIds) {
    report({ currentChat: chatId });
    try {
      await copyLegacyChat(chatId, signal);
      if (!signal.aborted) copiedChatIds.add(chatId);
    } catch (error) {
      failure ??= { kind: 'failed', error };
    }
    if (signal.aborted) return { kind: 'aborted' };
    report({ completedChats: copiedChatIds.size });
  }
  return failure ?? { kind: 'copied' };
}

/** Returns the legacy messages that are not in the database yet, to save them before a sign-out. */
export const readMessagesNotYetCopiedToDatabase = (): MessageRow[] =>
  getContacts()
    .filter(({ id }) => !isChatMigrated(id))
    .flatMap(({ id }) => readLegacyMessages(id).map((message) => messageToRow(id, message)));
