import { reportError } from '@/core/diagnostics';
import { markImportedToServer } from '../sync/chatMessagesApi';
import { changeCurrentChatProgress } from './historyUploadProgress';
import { getMigrationState, updateMigrationState, type MigrationState } from './historyUploadState';

/*
 * Decides which chat `HistoryUpload` uploads next. Each chat moves from `pendingChatIds` to
 * `currentChatId`, and then to `completedChatIds` or `failedChatIds`. All functions store the new
 * state and return it.
 */

/**
 * Starts the upload of these chats. If an upload is unfinished, continues it, and also retries the
 * chats that have failed.
 */
export function initMigration(chatIds: string[]): MigrationState {
  const state = getMigrationState();
  const incompleteIds = chatIds.filter((id) => !state.completedChatIds.includes(id));
  const isUnfinished = state.status === 'running' || state.status === 'paused';
  return isUnfinished && state.currentChatId
    ? continueUpload(state, incompleteIds)
    : startNewUpload(state, incompleteIds);
}

/** Continues with the current chat, and adds the failed chats among `chatIds` to the queue. */
function continueUpload(state: MigrationState, chatIds: string[]): MigrationState {
  const { currentChatId, pendingChatIds, chatProgress } = state;
  const failedIds = chatIds.filter((id) => {
    // Chats without an entry in `chatProgress` are newer than this upload. Leave them out, because
    // their messages are uploaded as soon as they are sent.
    const isPartOfUpload = Boolean(chatProgress[id]);
    const isQueued = id === currentChatId || pendingChatIds.includes(id);
    return isPartOfUpload && !isQueued;
  });
  return updateMigrationState({
    status: 'running',
    pendingChatIds: [...pendingChatIds, ...failedIds],
  });
}

function startNewUpload(state: MigrationState, chatIds: string[]): MigrationState {
  const [firstId, ...otherIds] = chatIds;
  if (!firstId) return updateMigrationState({ status: 'completed' });
  const chatProgress = { ...state.chatProgress };
  for (const chatId of chatIds) {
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
  const { currentChatId, completedChatIds, failedChatIds } = state;
  if (!currentChatId) return state;
  const newState = updateMigrationState({
    ...getNextChatFields(state),
    completedChatIds: [...completedChatIds, currentChatId],
    // The current chat is in this list if an earlier attempt has failed.
    failedChatIds: failedChatIds.filter((id) => id !== currentChatId),
    chatProgress: changeCurrentChatProgress(state, {
      status: 'completed',
      lastSyncedAt: Date.now(),
    }),
  });
  const isEverythingUploaded =
    newState.status === 'completed' && newState.failedChatIds.length === 0;
  if (isEverythingUploaded) void reportCompletion();
  return newState;
}

/**
 * Reports to the server that the whole chat history is uploaded. Failed reports are not retried,
 * because the app does not depend on them.
 */
async function reportCompletion(): Promise<void> {
  try {
    await markImportedToServer();
  } catch (error) {
    reportError(error, { module: 'migrationState', operation: 'markImportedToServer' });
  }
}

/** Marks the upload of the current chat as failed, and makes the next chat the current one. */
export function markCurrentFailed(): MigrationState {
  const state = getMigrationState();
  const { currentChatId, failedChatIds } = state;
  if (!currentChatId) return state;
  return updateMigrationState({
    ...getNextChatFields(state),
    failedChatIds: [...failedChatIds.filter((id) => id !== currentChatId), currentChatId],
    chatProgress: changeCurrentChatProgress(state, { status: 'failed' }),
  });
}

/**
 * Returns the fields that make the next chat the current one. A paused upload stays paused. If no
 * chat is left, the upload is completed.
 */
function getNextChatFields({ status, pendingChatIds }: MigrationState): Partial<MigrationState> {
  const [nextId, ...otherIds] = pendingChatIds;
  return {
    status: nextId ? status : 'completed',
    currentChatId: nextId || null,
    currentOffset: 0,
    pendingChatIds: otherIds,
  };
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
