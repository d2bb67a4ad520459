import { logger } from '@/core/diagnostics';
import { getContacts } from '@/core/state';
import type { MessageRow } from '../db/schema';
import { messageToRow } from '../messages/rows';
import { copyLegacyChat, readLegacyMessages } from './copyLegacyChat';
import {
  getCopyState,
  INITIAL_PROGRESS,
  isChatMigrated,
  isMigrated,
  markAsMigrated,
  type KVMigrationProgress,
} from './legacyCopyState';

/**
 * Copies the legacy chats of all contacts from the key-value store into the database. Call this
 * only after the contacts have loaded. Otherwise, no chats are copied, but the copying is marked as
 * completed.
 *
 * If a chat cannot be copied, copies all others and then rejects. Resolves early if the user signs
 * out or the database is deleted, so check `isMigrated` afterwards.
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
  if (chatIds.length === 0) {
    logger.log('[Migration] No chats to migrate');
    markAsMigrated();
    return;
  }

  const state = getCopyState();
  const { signal } = state.controller;
  const changeProgress = (changes: Partial<KVMigrationProgress>) => {
    state.progress = { ...state.progress, ...changes };
    onProgress?.(state.progress);
  };
  logger.log(`[Migration] Starting migration of ${chatIds.length} chats`);
  state.progress = INITIAL_PROGRESS;
  changeProgress({ totalChats: chatIds.length, status: 'running' });

  const errors: unknown[] = [];
  for (const chatId of chatIds) {
    changeProgress({ currentChat: chatId });
    try {
      await copyLegacyChat(chatId, signal);
      state.copiedChatIds.add(chatId);
    } catch (error) {
      errors.push(error);
    }
    if (signal.aborted) return;
    changeProgress({ completedChats: state.copiedChatIds.size });
  }

  if (errors.length > 0) {
    const [error] = errors;
    const message = error instanceof Error ? error.message : 'Unknown error';
    changeProgress({ status: 'failed', error: message });
    logger.error('[Migration] Migration failed:', error);
    throw error;
  }
  markAsMigrated();
  changeProgress({ status: 'completed', currentChat: null });
  logger.log('[Migration] Migration completed successfully');
}

/** Returns the legacy messages that are not in the database yet, to save them before a sign-out. */
export const readMessagesNotYetCopiedToDatabase = (): MessageRow[] =>
  getContacts()
    .filter(({ id }) => !isChatMigrated(id))
    .flatMap(({ id }) => readLegacyMessages(id).map((message) => messageToRow(id, message)));
