import { apiClient } from '@/core/api';
import { runAllDespiteErrors } from '@/core/diagnostics';
import {
  abortAllRunningTasksOfSession,
  AbortedError,
  appEvents,
  EVENTS,
  getSessionSignal,
} from '@/core/events';
import { getUserId, resetProfileLoaded } from '@/core/profile';
import { KEYS_KEPT_AT_LOGOUT, resetAll, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { createTaskQueue } from '@/platform/queue';
import { deleteUnsentMemories, pauseAndDrainContactMemorySync } from '@/roles';
import { resetDatabase_INTERNAL } from '@/store';
import { resetMigration, resetMigrationFlag } from '@/store/migration';
import {
  deleteLocalMomentsBackup,
  retrySavingMomentsBackup,
  saveMomentsAndReturnBackupIfFailed,
  type LocalMomentsBackup,
} from '../backup/localMomentsBackup';
import { clearAllHistory } from '../chats/clearHistory';
import { sessionEndHandlers } from './registerSessionEndHandlers';
import {
  copyLegacyMessagesToDatabase,
  saveLegacyMessages,
  saveUnsyncedMemories,
} from './saveUnsyncedData';

export interface SessionCleanUpOptions {
  /**
   * Whether to clean up even if a user is still signed in. By default, the function does nothing in
   * that case.
   */
  force?: boolean;
  /**
   * Pass false only if the account itself is deleted. By default, moments, messages and memories
   * that the server does not have yet are kept for the user's next sign-in.
   */
  preserveMoments?: boolean;
}

/** Why the session's data is deleted. */
type CleanUpReason =
  /** Keeps unsynced data for the user's next sign-in. Removes the tokens first. */
  | 'signOut'
  /** Like `signOut`, but keeps the stored tokens, because these belong to the new account. */
  | 'otherAccountSignedIn'
  /**
   * Keeps only the tokens, which the caller removes afterwards. If the app closes before then, the
   * server rejects the tokens at the next start, and the app deletes the remaining data.
   */
  | 'accountDeleted';

interface CleanUpStep {
  /** Must be synchronous. Nothing would wait for a promise or notice its rejection. */
  run: () => void;
  /** Set if a failure of this step could expose this user's data to the next user. */
  mustSucceed?: true;
}

/**
 * Runs all steps in order, even if one of them throws, so that as little data as possible is left
 * for the next user. Returns false if a step with `mustSucceed` has thrown.
 */
function runCleanUpSteps(steps: CleanUpStep[]): boolean {
  let isSuccessful = true;
  for (const { run, mustSucceed } of steps) {
    const hasSucceeded = runAllDespiteErrors([run], { module: 'session', operation: 'cleanUp' });
    if (mustSucceed && !hasSucceeded) isSuccessful = false;
  }
  return isSuccessful;
}

/**
 * Deletes all data of the session except the message database. Must stay synchronous: during an
 * `await`, other code could store deleted data again. Returns whether all stored values were
 * deleted. Never throws.
 */
function deleteStoredAndCachedData(userId: string | undefined, reason: CleanUpReason): boolean {
  // Keep memories and moments that are not uploaded yet, to restore them when the same user signs
  // in again. This needs the user's id.
  let momentsToRetry: LocalMomentsBackup | undefined;
  if (reason === 'accountDeleted') {
    runCleanUpSteps(getCleanUpStepsOfDeletedAccount(userId));
  } else if (userId) {
    saveUnsyncedMemories(userId);
    momentsToRetry = saveMomentsAndReturnBackupIfFailed();
  }

  // Stop all work first, so that nothing stores deleted data again.
  abortAllRunningTasksOfSession();
  const keysToDelete = Object.values(STORAGE_KEYS).filter(
    (key) => !KEYS_KEPT_AT_LOGOUT.includes(key),
  );
  return runCleanUpSteps([
    // Remove the tokens before the data. Otherwise, if the app closed in between, its next start
    // would open the session without the user's moments (posts). The next upload would then replace
    // the moments in the cloud.
    {
      run: () => {
        // This removes the tokens immediately. `clearAllStorage` waits for the disk afterwards.
        if (reason === 'signOut') void apiClient.clearToken();
      },
    },
    // Delete the draft's image before the draft, which contains the image's path.
    { run: () => sessionEndHandlers.deleteDraftImage?.() },
    ...keysToDelete.map((key): CleanUpStep => ({
      run: () => SyncStorage.removeItem(key),
      mustSucceed: true,
    })),
    { run: resetProfileLoaded },
    { run: resetAll },
    { run: () => sessionEndHandlers.deleteBubbleStyles?.() },
    { run: clearAllHistory, mustSucceed: true },
    // If the storage was too full for the moments, they may fit now that other data is deleted.
    { run: () => momentsToRetry && retrySavingMomentsBackup(momentsToRetry) },
    // Stop copying the chats of early app versions into the message database, because the database
    // is deleted next. Also delete the flag that all such chats are copied, so that the app checks
    // for them again after the next sign-in.
    { run: resetMigrationFlag },
    // Reset the upload of the chat history, so that it starts from the beginning after the next
    // sign-in.
    { run: resetMigration },
    { run: () => sessionEndHandlers.stopBackgroundMessages?.() },
    { run: () => sessionEndHandlers.cancelMessagesFromBlockedRoles?.() },
    // Emit the event last, because its listeners expect the data to be deleted already.
    { run: () => void appEvents.emit(EVENTS.LOGOUT) },
  ]);
}

/**
 * Returns the additional steps if the account itself is deleted. They delete what a normal sign-out
 * keeps for the user's next sign-in.
 */
function getCleanUpStepsOfDeletedAccount(userId: string | undefined): CleanUpStep[] {
  const deletions: CleanUpStep[] = [
    { run: deleteLocalMomentsBackup },
    { run: () => sessionEndHandlers.deleteLastPost?.() },
  ];
  if (!userId) return deletions;
  return [
    ...deletions,
    { run: () => deleteUnsentMemories(userId) },
    { run: () => sessionEndHandlers.deletePendingCalls?.(userId) },
    { run: () => sessionEndHandlers.deleteGiftOrders?.(userId) },
  ];
}

const enqueueCleanUp = createTaskQueue();

/**
 * Deletes the session's data from the device. `reason` decides what is kept. Clean-ups run one after
 * another, so a new sign-in waits until the previous user's data is deleted.
 *
 * Checks `stillValid` once, immediately before the deletion. If it returns false or the account has
 * changed, deletes nothing and rejects with AbortedError.
 */
export const cleanUpSession = (reason: CleanUpReason, stillValid: () => boolean): Promise<void> =>
  enqueueCleanUp(async () => {
    const signal = getSessionSignal();
    const userId = getUserId();
    const keepsUnsyncedData = reason !== 'accountDeleted';
    // Do not resume the sync of the memories in this function, even if the clean-up is cancelled
    // below because another account has signed in. Every sign-in resumes the sync at its end.
    await pauseAndDrainContactMemorySync('session-ending');
    const uncopiedMessages = keepsUnsyncedData ? await copyLegacyMessagesToDatabase() : [];
    if (userId) await saveLegacyMessages(userId, uncopiedMessages);
    if (signal.aborted || userId !== getUserId() || !stillValid()) {
      throw new AbortedError('Account changed during session cleanup');
    }
    const areValuesDeleted = deleteStoredAndCachedData(userId, reason);
    try {
      await resetDatabase_INTERNAL({ keepsUnsent: keepsUnsyncedData, userId });
    } finally {
      // Save the messages again, because the first attempt may have failed on a full disk. The
      // deletion has freed space.
      if (userId) await saveLegacyMessages(userId, uncopiedMessages);
    }
    // Reject, so that no other user signs in and sees the remaining values after a restart.
    if (!areValuesDeleted) throw new Error('Stored values of the session could not be deleted');
  });

/**
 * Deletes the previous account's data. Call this after another account has signed in. Keeps the
 * tokens, which belong to the new account. Rejects if the deletion fails. If `stillValid` returns
 * false or the account changes before the deletion, deletes nothing and rejects with AbortedError.
 */
export async function clearSessionData(
  { force, preserveMoments = true }: SessionCleanUpOptions = {},
  stillValid = () => true,
): Promise<void> {
  if (!force && apiClient.getToken()) return;
  await cleanUpSession(preserveMoments ? 'otherAccountSignedIn' : 'accountDeleted', stillValid);
}
