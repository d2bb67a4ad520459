import {
  getMigrationState,
  updateMigrationState,
  type ChatMigrationProgress,
  type MigrationState,
} from './historyUploadState';

/*
 * The counts that testers see while the chat history is being uploaded. "Migration" means this
 * upload.
 */

/**
 * Stores the progress of the chat that is being uploaded: `offset` of `total` messages have been
 * uploaded. If `total` is missing, keeps the stored total.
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
    chatProgress: changeCurrentChatProgress(state, changes),
  });
}

/** Returns the changed `chatProgress`, but does not store it. */
export function changeCurrentChatProgress(
  { currentChatId, chatProgress }: MigrationState,
  changes: Partial<ChatMigrationProgress>,
): MigrationState['chatProgress'] {
  const progress = currentChatId && chatProgress[currentChatId];
  if (!progress) return chatProgress;
  return { ...chatProgress, [progress.chatId]: { ...progress, ...changes } };
}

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
