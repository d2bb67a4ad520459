import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { writeToStorageNow } from '@/core/state/pendingWrites';

/*
 * The stored progress of uploading the device's whole chat history to the server, one chat after
 * another. `HistoryUpload` does the upload, and continues from this state after a restart. In the
 * names of this file, "migration" means this upload, and not the copying of legacy chats.
 */

export interface ChatMigrationProgress {
  chatId: string;
  totalCount: number;
  syncedCount: number;
  status: 'pending' | 'syncing' | 'completed' | 'failed';
  lastSyncedAt?: number;
}

export interface MigrationState {
  /** "completed" means that no chat is left in the queue, even if some chats have failed. */
  status: 'idle' | 'running' | 'paused' | 'completed';
  /** The chat that is being uploaded. Null unless the status is "running" or "paused". */
  currentChatId: string | null;
  /** How many messages of the current chat have been uploaded. Reset if the chat is postponed. */
  currentOffset: number;
  /** The queue: the chats that follow the current one, in the order of their upload. */
  pendingChatIds: string[];
  completedChatIds: string[];
  /** Chats whose upload has failed. They can also be in `pendingChatIds`, for another attempt. */
  failedChatIds: string[];
  /** The message counts of each chat, for the progress that testers see. */
  chatProgress: Record<string, ChatMigrationProgress>;
  startedAt?: number;
  lastUpdatedAt: number;
}

const getDefaultMigrationState = (): MigrationState => ({
  status: 'idle',
  currentChatId: null,
  currentOffset: 0,
  pendingChatIds: [],
  completedChatIds: [],
  failedChatIds: [],
  chatProgress: {},
  lastUpdatedAt: Date.now(),
});

export const getMigrationState = (): MigrationState =>
  readStoredJson(STORAGE_KEYS.MIGRATION_STATE, getDefaultMigrationState());

/**
 * Whether `HistoryUpload` is uploading. If true, the sync service must wait, because it would
 * upload the same messages.
 */
export function isHistoryUploading(): boolean {
  const { status, currentChatId } = getMigrationState();
  return status === 'running' && Boolean(currentChatId);
}

/** If the disk is full, the state stays in memory, so that the upload can continue. */
export function saveMigrationState(state: MigrationState): void {
  writeToStorageNow(STORAGE_KEYS.MIGRATION_STATE, { ...state, lastUpdatedAt: Date.now() });
}

export function updateMigrationState(changes: Partial<MigrationState>): MigrationState {
  const state = { ...getMigrationState(), ...changes };
  saveMigrationState(state);
  return state;
}

export const pauseMigration = (): MigrationState => updateMigrationState({ status: 'paused' });

export function resumeMigration(): MigrationState {
  const state = getMigrationState();
  const canResume = state.status === 'paused' && state.currentChatId;
  return canResume ? updateMigrationState({ status: 'running' }) : state;
}

export const resetMigration = (): void => SyncStorage.removeItem(STORAGE_KEYS.MIGRATION_STATE);
