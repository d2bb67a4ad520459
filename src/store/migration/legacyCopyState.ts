import { createChildAbortController, getSessionSignal } from '@/core/events';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';

/*
 * Records which chats of early app versions ("legacy chats") are already in the database. In the
 * names of this file, "migrated" means copied to the database, not uploaded to the server. The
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

export const INITIAL_PROGRESS: KVMigrationProgress = {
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

export function getCopyState(): CopyState {
  if (latestCopyState.controller.signal.aborted) latestCopyState = createCopyState();
  return latestCopyState;
}

export const getMigrationProgress = (): KVMigrationProgress => ({ ...getCopyState().progress });

/** Whether all legacy chats are in the database. */
export const isMigrated = (): boolean => SyncStorage.getItem(STORAGE_KEYS.DB_MIGRATED) === 'true';

export const markAsMigrated = (): void => SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');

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
