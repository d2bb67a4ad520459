import { reportError } from '@/core/diagnostics';
import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { writeToStorageNow } from '@/core/state/pendingWrites';
import { markImportedToServer } from '../sync/chatMessagesApi';

/*
 * The stored progress of uploading the device's whole chat history to the server, one chat after
 * another. `GlobalMigration` does the upload, and continues from here after a restart.
 */

export interface ChatMigrationProgress {
  chatId: string;
  totalCount: number;
  syncedCount: number;
  status: 'pending' | 'syncing' | 'completed' | 'failed';
  lastSyncedAt?: number;
}

export interface MigrationState {
  status: 'idle' | 'running' | 'paused' | 'completed';
  currentChatId: string | null;
  /** How many messages of the current chat are uploaded. */
  currentOffset: number;
  /** The ids of the chats that are not uploaded yet, in the order of their upload. */
  pendingChatIds: string[];
  completedChatIds: string[];
  failedChatIds: string[];
  chatProgress: Record<string, ChatMigrationProgress>;
  startedAt?: number;
  lastUpdatedAt: number;
}

const getDefaultState = (): MigrationState => ({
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
  readStoredJson(STORAGE_KEYS.MIGRATION_STATE, getDefaultState());

/**
 * Stores the state. If the disk is full, keeps it in memory, because the upload would otherwise
 * start from the beginning with each batch.
 */
export const saveMigrationState = (state: MigrationState): void =>
  writeToStorageNow(STORAGE_KEYS.MIGRATION_STATE, { ...state, lastUpdatedAt: Date.now() });

export function updateMigrationState(changes: Partial<MigrationState>): MigrationState {
  const state = { ...getMigrationState(), ...changes };
  saveMigrationState(state);
  return state;
}

/**
 * Starts the upload of these chats. If an upload is running or paused, continues it, and also
 * retries the chats that have failed.
 */
export function initMigration(chatIds: string[]): MigrationState {
  const state = getMigrationState();
  const incompleteIds = chatIds.filter((id) => !state.completedChatIds.includes(id));

  if (state.currentChatId && (state.status === 'running' || state.status === 'paused')) {
    const queuedIds = [...state.pendingChatIds, state.currentChatId];
    const failedIds = incompleteIds.filter(
      (id) => !queuedIds.includes(id) && state.chatProgress[id],
    );
    return updateMigrationState({
      status: 'running',
      pendingChatIds: [...state.pendingChatIds, ...failedIds],
    });
  }

  const [firstId, ...otherIds] = incompleteIds;
  if (!firstId) return updateMigrationState({ status: 'completed' });
  const progress = incompleteIds.map((chatId): [string, ChatMigrationProgress] => [
    chatId,
    { chatId, totalCount: 0, syncedCount: 0, status: 'pending' },
  ]);
  return updateMigrationState({
    status: 'running',
    currentChatId: firstId,
    currentOffset: 0,
    pendingChatIds: otherIds,
    failedChatIds: [],
    chatProgress: { ...state.chatProgress, ...Object.fromEntries(progress) },
    startedAt: Date.now(),
  });
}

/**
 * Completes the current chat. After the last chat, reports to the server that all chats are
 * uploaded.
 */
export function moveToNextChat(): MigrationState {
  const { currentChatId, completedChatIds } = getMigrationState();
  if (!currentChatId) return getMigrationState();
  changeCurrentProgress({ status: 'completed', lastSyncedAt: Date.now() });
  const state = startNextChat({ completedChatIds: [...completedChatIds, currentChatId] });
  if (state.status === 'completed') void reportCompletion();
  return state;
}

/** Marks the current chat as failed, and continues with the next chat. */
export function markCurrentFailed(): MigrationState {
  const { currentChatId, failedChatIds } = getMigrationState();
  if (!currentChatId) return getMigrationState();
  changeCurrentProgress({ status: 'failed' });
  return startNextChat({ failedChatIds: [...failedChatIds, currentChatId] });
}

/** Moves the current chat to the end of the queue, unless it is the only one left. */
export function postponeCurrentChat(): MigrationState {
  const state = getMigrationState();
  const [next, ...others] = state.pendingChatIds;
  if (!next || !state.currentChatId) return state;
  return updateMigrationState({
    currentChatId: next,
    currentOffset: 0,
    pendingChatIds: [...others, state.currentChatId],
  });
}

function startNextChat(changes: Partial<MigrationState>): MigrationState {
  const [next, ...pendingChatIds] = getMigrationState().pendingChatIds;
  return updateMigrationState({
    ...changes,
    status: next ? 'running' : 'completed',
    currentChatId: next || null,
    currentOffset: 0,
    pendingChatIds,
  });
}

async function reportCompletion(): Promise<void> {
  try {
    await markImportedToServer();
  } catch (error) {
    reportError(error, { module: 'migrationState', operation: 'markImportedToServer' });
  }
}

export function updateCurrentProgress(offset: number, total?: number): MigrationState {
  if (!getMigrationState().currentChatId) return getMigrationState();
  const changes: Partial<ChatMigrationProgress> = {
    syncedCount: offset,
    status: 'syncing',
    lastSyncedAt: Date.now(),
  };
  if (total !== undefined) changes.totalCount = total;
  changeCurrentProgress(changes);
  return updateMigrationState({ currentOffset: offset });
}

function changeCurrentProgress(changes: Partial<ChatMigrationProgress>): void {
  const { currentChatId, chatProgress } = getMigrationState();
  const progress = currentChatId && chatProgress[currentChatId];
  if (!progress) return;
  updateMigrationState({
    chatProgress: { ...chatProgress, [progress.chatId]: { ...progress, ...changes } },
  });
}

export const pauseMigration = (): MigrationState => updateMigrationState({ status: 'paused' });

export function resumeMigration(): MigrationState {
  const state = getMigrationState();
  const canResume = state.status === 'paused' && state.currentChatId;
  return canResume ? updateMigrationState({ status: 'running' }) : state;
}

export const resetMigration = (): void => SyncStorage.removeItem(STORAGE_KEYS.MIGRATION_STATE);

export function getMigrationProgress(): {
  percent: number;
  completedChats: number;
  totalChats: number;
} {
  const state = getMigrationState();
  const completedChats = state.completedChatIds.length;
  const totalChats =
    completedChats +
    state.pendingChatIds.length +
    state.failedChatIds.length +
    (state.currentChatId ? 1 : 0);
  const percent = totalChats ? Math.round((completedChats / totalChats) * 100) : 100;
  return { percent, completedChats, totalChats };
}
