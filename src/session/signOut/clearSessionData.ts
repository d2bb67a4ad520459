import { apiClient } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { AbortedError, abortSession, appEvents, EVENTS, getSessionSignal } from '@/core/events';
import { getUserId, resetProfileLoaded } from '@/core/profile';
import { KEYS_KEPT_AT_LOGOUT, resetAll, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { createQueue } from '@/platform/queue';
import { deleteStoredMemories, pauseAndDrainContactMemorySync, storeUnsentMemories } from '@/roles';
import { resetDatabase_INTERNAL } from '@/store';
import {
  migrateFromKVStore,
  readUncopiedRows,
  resetMigration,
  resetMigrationFlag,
} from '@/store/migration';
import { saveUnsentRows } from '@/store/sync/unsentMessages';
import {
  deleteLocalMomentsBackup,
  retrySavingMoments,
  saveMomentsAtSessionEnd,
  type LocalMomentsBackup,
} from '../backup/localMomentsBackup';
import { clearAllHistory } from '../chats/clearHistory';
import { sessionEndHandlers } from './registerSessionEndHandlers';

export interface CleanUpOptions {
  /** Cleans up even if a user is signed in. */
  force?: boolean;
  /**
   * Whether unsynced moments, messages and memories are kept for the user's next sign-in. Defaults
   * to true; false deletes them, because the account itself is deleted.
   */
  preserveMoments?: boolean;
}

/**
 * Copies the chats of earlier app versions into the database, whose unsynced messages outlive the
 * session. If that fails, saves them directly.
 */
async function keepLegacyChats(userId: string | undefined): Promise<void> {
  try {
    await migrateFromKVStore();
  } catch {
    // migrateFromKVStore has logged the error.
    if (userId) await saveUnsentRows(userId, readUncopiedRows()).catch(() => undefined);
  }
}

/**
 * Saves unsynced memories and moments for the user's next sign-in. Never throws: a failure must not
 * block the clean-up, or nobody could sign in any more. Returns the moments if the storage was too
 * full for them.
 */
function saveForNextSignIn(userId: string): LocalMomentsBackup | undefined {
  try {
    storeUnsentMemories(userId);
  } catch (error) {
    logger.error('未同步的记忆保存失败:', (error as Error).name);
  }
  return saveMomentsAtSessionEnd();
}

/** Deletes what would otherwise be kept for the next sign-in, because the account is deleted. */
function deleteUnsyncedData(userId: string | undefined): void {
  deleteLocalMomentsBackup();
  sessionEndHandlers.deleteLastPost?.();
  if (!userId) return;
  deleteStoredMemories(userId);
  sessionEndHandlers.deletePendingCalls?.(userId);
  void sessionEndHandlers.deleteGiftOrders?.(userId);
}

function removeStoredKeys(): void {
  Object.values(STORAGE_KEYS)
    .filter((key) => !KEYS_KEPT_AT_LOGOUT.includes(key))
    .forEach(SyncStorage.removeItem);
}

/**
 * The order matters: `abortSession` stops the session's work before its data is removed, and the
 * message database is deleted last.
 */
async function cleanUp(
  { force, preserveMoments = true }: CleanUpOptions,
  stillValid: () => boolean,
): Promise<void> {
  if (!force && apiClient.getToken()) return;
  const signal = getSessionSignal();
  const userId = getUserId();
  await pauseAndDrainContactMemorySync('session-ending');
  if (preserveMoments) await keepLegacyChats(userId);
  if (signal.aborted || userId !== getUserId() || !stillValid()) {
    throw new AbortedError('Account changed during session cleanup');
  }

  // From here to the end of the session nothing is awaited, so that no other code runs in between.
  let unsavedMoments: LocalMomentsBackup | undefined;
  if (!preserveMoments) deleteUnsyncedData(userId);
  // Data without an owner could never be restored.
  else if (userId) unsavedMoments = saveForNextSignIn(userId);

  abortSession();
  sessionEndHandlers.deleteDraftImage?.();
  removeStoredKeys();
  resetProfileLoaded();
  resetAll();
  sessionEndHandlers.deleteBubbleStyles?.();
  clearAllHistory();
  // The removed data has made room in the storage.
  if (unsavedMoments) retrySavingMoments(unsavedMoments);
  resetMigrationFlag();
  resetMigration();
  sessionEndHandlers.stopBackgroundMessages?.();
  sessionEndHandlers.cancelBlockedFlows?.();
  appEvents.emit(EVENTS.LOGOUT);
  await resetDatabase_INTERNAL({ keepsUnsent: preserveMoments, userId });
}

const queueCleanUp = createQueue();

/**
 * Removes the account's data from the device, but not its tokens. Clean-ups run one after the
 * other, so a sign-in during a sign-out waits until the former account is gone. Rejects with
 * AbortedError, before anything is removed, if the account has changed or `stillValid` returns
 * false.
 */
export const clearSessionData = (
  options: CleanUpOptions = {},
  stillValid = () => true,
): Promise<void> => queueCleanUp(() => cleanUp(options, stillValid));
