import { apiClient } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { AbortedError, abortSession, appEvents, EVENTS, getSessionSignal } from '@/core/events';
import { getUserId, resetProfileLoaded } from '@/core/profile';
import { KEYS_KEPT_AT_LOGOUT, resetAll, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { createQueue } from '@/platform/queue';
import {
  deleteStoredUnsentMemories,
  pauseAndDrainContactMemorySync,
  storeUnsentMemories,
} from '@/roles';
import { resetDatabase_INTERNAL } from '@/store';
import {
  migrateFromKVStore,
  readUncopiedRows,
  resetMigration,
  resetMigrationFlag,
} from '@/store/migration';
import { saveUnsentRows } from '@/store/sync/savedRows';
import {
  deleteLocalMomentsBackup,
  retrySavingMoments,
  saveMomentsAtSessionEnd,
  type LocalMomentsBackup,
} from '../backup/localMomentsBackup';
import { clearAllHistory } from '../chats/clearHistory';
import { sessionEndHandlers } from './registerSessionEndHandlers';

export interface SessionCleanUpOptions {
  /**
   * Whether to clean up even if a user is still signed in. By default, the function does nothing in
   * that case.
   */
  force?: boolean;
  /**
   * Whether to keep unsynced moments, messages and memories for the user's next sign-in. Default:
   * true. Pass false if the account itself is deleted.
   */
  preserveMoments?: boolean;
}

/**
 * Keeps the unsynced messages of early app versions for the user's next sign-in. Copies them into
 * the database, whose unsynced messages are saved later in the sign-out. If the copying fails,
 * saves them directly from their old storage. Never rejects.
 */
async function preserveLegacyChats(userId: string | undefined): Promise<void> {
  try {
    await migrateFromKVStore();
  } catch {
    // The chats could not be copied, and the error is already logged. Save the unsynced messages
    // from the storage of the early app versions.
    if (userId) await saveUncopiedMessages(userId);
  }
}

async function saveUncopiedMessages(userId: string): Promise<void> {
  try {
    await saveUnsentRows(userId, readUncopiedRows());
  } catch {
    // Give up. The messages are lost, but nothing may block the sign-out.
  }
}

/**
 * Saves unsynced memories and moments for the user's next sign-in. Never throws: a failure must not
 * block the clean-up, or nobody could sign in any more. Returns the moments if they could not be
 * stored, usually because the storage is full.
 */
function saveForNextSignIn(userId: string): LocalMomentsBackup | undefined {
  try {
    storeUnsentMemories(userId);
  } catch (error) {
    logger.error('未同步的记忆保存失败:', (error as Error).name);
  }
  return saveMomentsAtSessionEnd();
}

/**
 * Deletes the unsynced data that a normal sign-out keeps, because the account itself is deleted.
 */
function deleteUnsyncedData(userId: string | undefined): void {
  deleteLocalMomentsBackup();
  sessionEndHandlers.deleteLastPost?.();
  if (!userId) return;
  deleteStoredUnsentMemories(userId);
  sessionEndHandlers.deletePendingCalls?.(userId);
  sessionEndHandlers.deleteGiftOrders?.(userId);
}

function deleteStoredSessionValues(): void {
  Object.values(STORAGE_KEYS)
    .filter((key) => !KEYS_KEPT_AT_LOGOUT.includes(key))
    .forEach(SyncStorage.removeItem);
}

/**
 * Ends the session: saves what the user needs at the next sign-in, then stops the session's work
 * and deletes the stored data, and deletes the message database last.
 */
async function cleanUpSession(
  { force, preserveMoments: keepsUnsyncedData = true }: SessionCleanUpOptions,
  stillValid: () => boolean,
): Promise<void> {
  if (!force && apiClient.getToken()) return;
  const signal = getSessionSignal();
  const userId = getUserId();
  await pauseAndDrainContactMemorySync('session-ending');
  if (keepsUnsyncedData) await preserveLegacyChats(userId);
  if (signal.aborted || userId !== getUserId() || !stillValid()) {
    throw new AbortedError('Account changed during session cleanup');
  }
  deleteSessionData(userId, keepsUnsyncedData);
  await resetDatabase_INTERNAL({ keepsUnsent: keepsUnsyncedData, userId });
}

/**
 * Deletes all data of the session except the message database. This function must stay synchronous:
 * during an `await`, other code could store data of the ended session again. The session end
 * handlers and the listeners of `EVENTS.LOGOUT` must not throw, because the remaining data would
 * not be deleted.
 */
function deleteSessionData(userId: string | undefined, keepsUnsyncedData: boolean): void {
  let unsavedMoments: LocalMomentsBackup | undefined;
  if (!keepsUnsyncedData) deleteUnsyncedData(userId);
  // Save the data only with a user id. Without an id, the data could not be restored for its user.
  else if (userId) unsavedMoments = saveForNextSignIn(userId);

  // Stop all work first, so that nothing stores deleted data again.
  abortSession();
  deleteStoredAndCachedData();
  // Deleting the session's data has freed storage space, so try again to save the moments.
  if (unsavedMoments) retrySavingMoments(unsavedMoments);
  // `resetMigrationFlag` resets the copying of old chats into the database. `resetMigration` resets
  // the upload of the chat history.
  resetMigrationFlag();
  resetMigration();
  sessionEndHandlers.stopBackgroundMessages?.();
  sessionEndHandlers.cancelBlockedFlows?.();
  // Emit the event last, because its listeners expect that the data is already deleted.
  appEvents.emit(EVENTS.LOGOUT);
}

/** Deletes the session's data from the key-value store and from memory. */
function deleteStoredAndCachedData(): void {
  // The draft contains the path of its image, so delete the image before the draft.
  sessionEndHandlers.deleteDraftImage?.();
  deleteStoredSessionValues();
  resetProfileLoaded();
  resetAll();
  sessionEndHandlers.deleteBubbleStyles?.();
  clearAllHistory();
}

const enqueueCleanUp = createQueue();

/**
 * Deletes the account's data from the device, but not its tokens. Only one clean-up runs at a time,
 * so a user who signs in during a sign-out waits until the former user's data is deleted. Rejects
 * with AbortedError, before anything is deleted, if the account has changed or `stillValid` returns
 * false.
 */
export const clearSessionData = (
  options: SessionCleanUpOptions = {},
  stillValid = () => true,
): Promise<void> => enqueueCleanUp(() => cleanUpSession(options, stillValid));
