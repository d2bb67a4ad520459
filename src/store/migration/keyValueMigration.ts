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

/** What was copied into the current database during the current session. */
interface CopyState {
  /**
   * Aborted when the session ends or the database is deleted. A new state then replaces this one.
   */
  readonly controller: AbortController;
  readonly copiedChatIds: Set<string>;
  progress: KVMigrationProgress;
}

const createCopyState = (): CopyState => ({
  controller: createChildAbortController(getSessionSignal()),
  copiedChatIds: new Set(),
  progress: INITIAL_PROGRESS,
});

let latestCopyState = createCopyState();

function getCopyState(): CopyState {
  if (latestCopyState.controller.signal.aborted) latestCopyState = createCopyState();
  return latestCopyState;
}

export const getMigrationProgress = (): KVMigrationProgress => ({ ...getCopyState().progress });

/** Whether all legacy chats are in the database. */
export const isMigrated = (): boolean => SyncStorage.getItem(STORAGE_KEYS.DB_MIGRATED) === 'true';

/**
 * Whether the chat's messages from earlier app versions are in the database. While this is false,
 * the chat must not be uploaded, because these messages would be missing on the server.
 */
export const isChatMigrated = (chatId: string): boolean =>
  isMigrated() || getCopyState().copiedChatIds.has(chatId);

/**
 * Call this when the message database is deleted. Stops the copying into the old database, and lets
 * `migrateFromKVStore` copy all chats into the new one.
 */
export function resetMigrationFlag(): void {
  latestCopyState.controller.abort();
  SyncStorage.removeItem(STORAGE_KEYS.DB_MIGRATED);
}

/**
 * Copies the legacy chats of all contacts into the database. Call this only after the contacts have
 * loaded. Otherwise, no chats are copied, but the copying is marked as completed.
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
  if (!chatIds.length) {
    logger.log('[Migration] No chats to migrate');
    SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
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
  SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
  changeProgress({ status: 'completed', currentChat: null });
  logger.log('[Migration] Migration completed successfully');
}

/** Returns the legacy messages that are not in the database yet, to save them before a sign-out. */
export const readMessagesNotYetCopiedToDatabase = (): MessageRow[] =>
  getContacts()
    .filter(({ id }) => !isChatMigrated(id))
    .flatMap(({ id }) => readLegacyMessages(id).map((message) => messageToRow(id, message)));
