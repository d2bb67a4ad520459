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
  const { status, currentChatId, pendingChatIds, completedChatIds, chatProgress } = state;
  const incompleteIds = chatIds.filter((id) => !completedChatIds.includes(id));
  const isUnfinished = status === 'running' || status === 'paused';
  if (!isUnfinished || !currentChatId) return startNewUpload(state, incompleteIds);

  const queuedIds = [currentChatId, ...pendingChatIds];
  // Chats without an entry in `chatProgress` are newer than this upload. Leave them out, because
  // their messages are uploaded as soon as they are sent.
  const failedIds = incompleteIds.filter((id) => !queuedIds.includes(id) && chatProgress[id]);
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
  if (!state.currentChatId) return state;
  const newState = updateMigrationState({
    ...removeCurrentChat(state),
    completedChatIds: [...state.completedChatIds, state.currentChatId],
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
 * Reports to the server that the whole chat history is uploaded. Never rejects. A failed report is
 * not repeated, because the app never asks the server for this fact.
 */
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
  if (!state.currentChatId) return state;
  const changes = removeCurrentChat(state);
  return updateMigrationState({
    ...changes,
    failedChatIds: [...changes.failedChatIds, state.currentChatId],
    chatProgress: changeCurrentChatProgress(state, { status: 'failed' }),
  });
}

/**
 * Returns the changes that make the next chat the current one. A paused upload stays paused. If no
 * chat is left, the upload is completed.
 */
function removeCurrentChat({
  status,
  currentChatId,
  pendingChatIds,
  failedChatIds,
}: MigrationState) {
  const [nextId, ...otherIds] = pendingChatIds;
  return {
    status: nextId ? status : 'completed',
    currentChatId: nextId || null,
    currentOffset: 0,
    pendingChatIds: otherIds,
    failedChatIds: failedChatIds.filter((id) => id !== currentChatId),
  } satisfies Partial<MigrationState>;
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
