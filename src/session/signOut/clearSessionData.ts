import { apiClient } from '@/core/api';
import { runAllDespiteErrors } from '@/core/diagnostics';
import { AbortedError, abortSession, appEvents, EVENTS, getSessionSignal } from '@/core/events';
import { getUserId, resetProfileLoaded } from '@/core/profile';
import { KEYS_KEPT_AT_LOGOUT, resetAll, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { createQueue } from '@/platform/queue';
import { deleteStoredUnsentMemories, pauseAndDrainContactMemorySync } from '@/roles';
import { resetDatabase_INTERNAL } from '@/store';
import { resetMigration, resetMigrationFlag } from '@/store/migration';
import { deleteLocalMomentsBackup, retrySavingMoments } from '../backup/localMomentsBackup';
import { clearAllHistory } from '../chats/clearHistory';
import { sessionEndHandlers } from './registerSessionEndHandlers';
import { saveLegacyMessages, saveMemoriesAndMoments } from './saveUnsyncedData';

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
 * Runs the steps of a sign-out. If one of them throws, still runs the others, so that as little data
 * as possible is left for the next user. Returns whether no step has thrown.
 */
const runCleanUpSteps = (steps: (() => void)[]): boolean =>
  runAllDespiteErrors(steps, { module: 'session', operation: 'cleanUp' });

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
  if (keepsUnsyncedData) await saveLegacyMessages(userId);
  if (signal.aborted || userId !== getUserId() || !stillValid()) {
    throw new AbortedError('Account changed during session cleanup');
  }
  const areValuesDeleted = deleteSessionData(userId, keepsUnsyncedData);
  await resetDatabase_INTERNAL({ keepsUnsent: keepsUnsyncedData, userId });
  // Reject, so that no other user signs in and sees the remaining values after a restart.
  if (!areValuesDeleted) throw new Error('Stored values of the session could not be deleted');
}

/**
 * Deletes all data of the session except the message database, in the order of the steps below. This
 * function must stay synchronous: during an `await`, other code could store data of the ended session
 * again. Never throws. Returns whether all values of the session were deleted from the storage.
 */
function deleteSessionData(userId: string | undefined, keepsUnsyncedData: boolean): boolean {
  // Save the data only with a user id. Without an id, the data could not be restored for its user.
  const unsavedMoments = keepsUnsyncedData && userId ? saveMemoriesAndMoments(userId) : undefined;
  if (!keepsUnsyncedData) runCleanUpSteps(getAccountDeletionSteps(userId));

  // Stop all work first, so that nothing stores deleted data again.
  abortSession();
  // The draft contains the path of its image, so delete the image before the draft.
  runCleanUpSteps([() => sessionEndHandlers.deleteDraftImage?.()]);
  const areValuesDeleted = runCleanUpSteps(
    Object.values(STORAGE_KEYS)
      .filter((key) => !KEYS_KEPT_AT_LOGOUT.includes(key))
      .map((key) => () => SyncStorage.removeItem(key)),
  );
  runCleanUpSteps([resetProfileLoaded, resetAll, () => sessionEndHandlers.deleteBubbleStyles?.()]);
  const areOldChatsDeleted = runCleanUpSteps([clearAllHistory]);
  runCleanUpSteps([
    () => {
      // The deletion of the other data has freed storage space.
      if (unsavedMoments) retrySavingMoments(unsavedMoments);
    },
    // Copy the chats of early app versions again after the next sign-in.
    resetMigrationFlag,
    // Upload the chat history again after the next sign-in.
    resetMigration,
    () => sessionEndHandlers.stopBackgroundMessages?.(),
    () => sessionEndHandlers.cancelBlockedFlows?.(),
    // Emit the event last, because its listeners expect that the data is already deleted.
    () => void appEvents.emit(EVENTS.LOGOUT),
  ]);
  return areValuesDeleted && areOldChatsDeleted;
}

/**
 * Returns the additional steps if the account itself is deleted. They delete what a normal sign-out
 * keeps for the user's next sign-in.
 */
function getAccountDeletionSteps(userId: string | undefined): (() => void)[] {
  const deletions = [deleteLocalMomentsBackup, () => sessionEndHandlers.deleteLastPost?.()];
  if (!userId) return deletions;
  return [
    ...deletions,
    () => deleteStoredUnsentMemories(userId),
    () => sessionEndHandlers.deletePendingCalls?.(userId),
    () => sessionEndHandlers.deleteGiftOrders?.(userId),
  ];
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
