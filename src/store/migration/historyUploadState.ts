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
 * The next call of `initMigration` queues failed chats again. Functions that return a
 * `MigrationState` make one change, store the new state with `updateMigrationState`, and return it.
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
  /** How many messages of the current chat are uploaded. */
  currentOffset: number;
  /** The queue: the chats that follow the current one, in the order of their upload. */
  pendingChatIds: string[];
  completedChatIds: string[];
  /** Chats whose upload has failed, including those that are queued again. */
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
  const incompleteChatIds = chatIds.filter((id) => !state.completedChatIds.includes(id));
  const isUnfinished = state.status === 'running' || state.status === 'paused';
  return isUnfinished && state.currentChatId
    ? queueFailedChats(state, incompleteChatIds)
    : initializeMigrationState(state, incompleteChatIds);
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

function initializeMigrationState(
  state: MigrationState,
  incompleteChatIds: string[],
): MigrationState {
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
 * Marks the current chat as completed, and makes the next chat the current one. The stored status
 * becomes "running", even if it was "paused". After the last chat, reports to the server that the
 * upload is complete.
 */
export function moveToNextChat(): MigrationState {
  const state = getMigrationState();
  if (!state.currentChatId) return state;
  const newState = updateMigrationState({
    ...getUploadStateForNextChat(state),
    completedChatIds: [...state.completedChatIds, state.currentChatId],
    chatProgress: updateUploadingChatProgress(state, {
      status: 'completed',
      lastSyncedAt: Date.now(),
    }),
  });
  if (newState.status === 'completed') void reportCompletion();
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

/** Marks the current chat as failed, and continues with the next chat. */
export function markCurrentFailed(): MigrationState {
  const state = getMigrationState();
  if (!state.currentChatId) return state;
  return updateMigrationState({
    ...getUploadStateForNextChat(state),
    failedChatIds: [...state.failedChatIds, state.currentChatId],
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

/**
 * Pauses the upload of the chat history until `resumeMigration` is called. Stores the status
 * "paused" even if no upload is running.
 */
export const pauseMigration = (): MigrationState => updateMigrationState({ status: 'paused' });

/** Continues the upload of the chat history if the upload is paused. */
export function resumeMigration(): MigrationState {
  const state = getMigrationState();
  const canResume = state.status === 'paused' && state.currentChatId;
  return canResume ? updateMigrationState({ status: 'running' }) : state;
}

export const resetMigration = (): void => SyncStorage.removeItem(STORAGE_KEYS.MIGRATION_STATE);

/**
 * Returns how many chats are uploaded. Chats that are retried after a failure count twice in
 * `totalChats`, so `percent` is then too low.
 */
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

/**
 * Returns the changes of the state that start the upload of the next chat. If no chat is left,
 * returns the changes that mark the upload as completed.
 */
function getUploadStateForNextChat({
  pendingChatIds: [nextId, ...otherIds],
}: MigrationState): Partial<MigrationState> {
  return {
    status: nextId ? 'running' : 'completed',
    currentChatId: nextId || null,
    currentOffset: 0,
    pendingChatIds: otherIds,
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
