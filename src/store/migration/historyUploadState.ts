import { reportError } from '@/core/diagnostics';
import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { writeToStorageNow } from '@/core/state/pendingWrites';
import { markImportedToServer } from '../sync/chatMessagesApi';

/*
 * The stored progress of uploading the device's whole chat history to the server, one chat after
 * another. In this file, "migration" means this upload, and not the copying of legacy chats.
 * `HistoryUpload` does the upload, and continues from the stored state after a restart.
 *
 * The path of a chat: pendingChatIds → currentChatId → completedChatIds or failedChatIds
 * The status:         idle → running ⇄ paused → completed
 *
 * Functions that return a `MigrationState` make one change, store the new state, and return it.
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
  /** The chat that is being uploaded. Null unless the status is "running" or "paused". */
  currentChatId: string | null;
  /** How many messages `HistoryUpload` has uploaded since `currentChatId` last changed. */
  currentOffset: number;
  /** The queue: the chats that follow the current one, in the order of their upload. */
  pendingChatIds: string[];
  completedChatIds: string[];
  /**
   * Chats whose upload was given up. While such a chat waits for another attempt, it can also be in
   * `pendingChatIds`.
   */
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
 * Whether `HistoryUpload` is uploading. If true, the sync service must wait, because it would upload
 * the same messages.
 */
export function isHistoryUploading(): boolean {
  const { status, currentChatId } = getMigrationState();
  return status === 'running' && Boolean(currentChatId);
}

/**
 * Stores the progress of the upload. If the disk is full, the progress stays in memory, so that the
 * upload can continue.
 */
export function saveMigrationState(state: MigrationState): void {
  writeToStorageNow(STORAGE_KEYS.MIGRATION_STATE, { ...state, lastUpdatedAt: Date.now() });
}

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
  const incompleteChatIds = chatIds.filter((id) => !state.completedChatIds.includes(id));
  const isUnfinished = state.status === 'running' || state.status === 'paused';
  return isUnfinished && state.currentChatId
    ? queueFailedChats(state, incompleteChatIds)
    : startNewUpload(state, incompleteChatIds);
}

function queueFailedChats(state: MigrationState, incompleteChatIds: string[]): MigrationState {
  const queuedIds = [...state.pendingChatIds, state.currentChatId];
  // Retry only chats with an entry in `chatProgress`. Chats without an entry are newer than this
  // upload, and upload their messages as soon as they are sent.
  const failedIds = incompleteChatIds.filter(
    (id) => !queuedIds.includes(id) && state.chatProgress[id],
  );
  return updateMigrationState({
    status: 'running',
    pendingChatIds: [...state.pendingChatIds, ...failedIds],
  });
}

function startNewUpload(state: MigrationState, incompleteChatIds: string[]): MigrationState {
  const [firstId, ...otherIds] = incompleteChatIds;
  if (!firstId) return updateMigrationState({ status: 'completed' });
  const chatProgress = { ...state.chatProgress };
  for (const chatId of incompleteChatIds) {
    chatProgress[chatId] = { chatId, totalCount: 0, syncedCount: 0, status: 'pending' };
  }
  return updateMigrationState({
    status: 'running',
    currentChatId: firstId,
    currentOffset: 0,
    pendingChatIds: otherIds,
    failedChatIds: [],
    chatProgress,
    startedAt: Date.now(),
  });
}

/**
 * Marks the current chat as completed, and makes the next chat the current one. If all chats are
 * uploaded now, reports that to the server.
 */
export function moveToNextChat(): MigrationState {
  const state = getMigrationState();
  const { currentChatId } = state;
  if (!currentChatId) return state;
  const newState = updateMigrationState({
    ...getUploadStateForNextChat(state),
    completedChatIds: [...state.completedChatIds, currentChatId],
    chatProgress: updateUploadingChatProgress(state, {
      status: 'completed',
      lastSyncedAt: Date.now(),
    }),
  });
  const isEverythingUploaded =
    newState.status === 'completed' && newState.failedChatIds.length === 0;
  if (isEverythingUploaded) void reportCompletion();
  return newState;
}

/** Reports to the server that the whole chat history is uploaded. Never rejects. */
async function reportCompletion(): Promise<void> {
  try {
    await markImportedToServer();
  } catch (error) {
    reportError(error, { module: 'migrationState', operation: 'markImportedToServer' });
  }
}

/** Gives up the current chat, and makes the next chat the current one. */
export function markCurrentFailed(): MigrationState {
  const state = getMigrationState();
  const { currentChatId } = state;
  if (!currentChatId) return state;
  const stateForNextChat = getUploadStateForNextChat(state);
  return updateMigrationState({
    ...stateForNextChat,
    failedChatIds: [...stateForNextChat.failedChatIds, currentChatId],
    chatProgress: updateUploadingChatProgress(state, { status: 'failed' }),
  });
}

/** Moves the current chat to the end of the queue, unless it is the only one left. */
export function moveUploadingChatToQueueEnd(): MigrationState {
  const state = getMigrationState();
  const [nextId, ...otherIds] = state.pendingChatIds;
  if (!nextId || !state.currentChatId) return state;
  return updateMigrationState({
    currentChatId: nextId,
    currentOffset: 0,
    pendingChatIds: [...otherIds, state.currentChatId],
  });
}

/**
 * Stores how many messages of the current chat are uploaded (`offset`). If `total` is missing, the
 * stored total does not change.
 */
export function updateCurrentProgress(offset: number, total?: number): MigrationState {
  const state = getMigrationState();
  if (!state.currentChatId) return state;
  const changes: Partial<ChatMigrationProgress> = {
    syncedCount: offset,
    status: 'syncing',
    lastSyncedAt: Date.now(),
  };
  if (total !== undefined) changes.totalCount = total;
  return updateMigrationState({
    currentOffset: offset,
    chatProgress: updateUploadingChatProgress(state, changes),
  });
}

/** Stores the status "paused". `resumeMigration` and `initMigration` continue the upload. */
export const pauseMigration = (): MigrationState => updateMigrationState({ status: 'paused' });

/** Continues the upload of the chat history if the upload is paused. */
export function resumeMigration(): MigrationState {
  const state = getMigrationState();
  const canResume = state.status === 'paused' && state.currentChatId;
  return canResume ? updateMigrationState({ status: 'running' }) : state;
}

export const resetMigration = (): void => SyncStorage.removeItem(STORAGE_KEYS.MIGRATION_STATE);

/** Returns how many chats are completely uploaded, also as a percentage of all chats. */
export function getMigrationProgress(): {
  percent: number;
  completedChats: number;
  totalChats: number;
} {
  const { completedChatIds, pendingChatIds, failedChatIds, currentChatId } = getMigrationState();
  const completedChats = completedChatIds.length;
  // A failed chat can also be in the queue, so count each id once.
  const chatIds = new Set([...completedChatIds, ...pendingChatIds, ...failedChatIds]);
  if (currentChatId) chatIds.add(currentChatId);
  const totalChats = chatIds.size;
  const percent = totalChats ? Math.round((completedChats / totalChats) * 100) : 100;
  return { percent, completedChats, totalChats };
}

/**
 * Returns the state after the upload has moved on to the next chat. A paused upload stays paused.
 * If no chat is left, the status is "completed".
 */
function getUploadStateForNextChat(state: MigrationState): MigrationState {
  const [nextId, ...otherIds] = state.pendingChatIds;
  return {
    ...state,
    status: nextId ? state.status : 'completed',
    currentChatId: nextId || null,
    currentOffset: 0,
    pendingChatIds: otherIds,
    failedChatIds: state.failedChatIds.filter((id) => id !== state.currentChatId),
  };
}

/** Returns a copy of `chatProgress` in which the progress of the current chat has changed. */
function updateUploadingChatProgress(
  { currentChatId, chatProgress }: MigrationState,
  changes: Partial<ChatMigrationProgress>,
): MigrationState['chatProgress'] {
  const progress = currentChatId && chatProgress[currentChatId];
  if (!progress) return chatProgress;
  return { ...chatProgress, [progress.chatId]: { ...progress, ...changes } };
}
