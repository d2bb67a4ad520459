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
  retrySavingMoments,
  saveMomentsAndReturnBackupIfFailed,
  type LocalMomentsBackup,
} from '../backup/localMomentsBackup';
import { clearAllHistory } from '../chats/clearHistory';
import { sessionEndHandlers } from './registerSessionEndHandlers';
import {
  retrySavingLegacyMessages,
  saveLegacyMessagesAndReturnUnsaved,
  saveUnsyncedMemories,
} from './saveUnsyncedData';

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

interface ClearSessionDataOptions extends SessionCleanUpOptions {
  /**
   * Whether to remove the tokens, too. False by default, because a sign-in deletes the previous
   * account's data when the tokens of the new account are already stored.
   */
  removesTokens?: boolean;
}

interface CleanUpStep {
  run: () => void;
  /** Set if the next user could see data of this user after the step has failed. */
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
 * Deletes the user's data from this device, after saving what the user needs at the next sign-in.
 */
async function cleanUpSession(
  {
    force,
    preserveMoments: keepsUnsyncedData = true,
    removesTokens = false,
  }: ClearSessionDataOptions,
  stillValid: () => boolean,
): Promise<void> {
  if (!force && apiClient.getToken()) return;
  const signal = getSessionSignal();
  const userId = getUserId();
  await pauseAndDrainContactMemorySync('session-ending');
  const unsavedLegacyMessages = keepsUnsyncedData
    ? await saveLegacyMessagesAndReturnUnsaved(userId)
    : [];
  if (signal.aborted || userId !== getUserId() || !stillValid()) {
    throw new AbortedError('Account changed during session cleanup');
  }
  const areValuesDeleted = deleteSessionData(userId, { keepsUnsyncedData, removesTokens });
  try {
    await resetDatabase_INTERNAL({ keepsUnsent: keepsUnsyncedData, userId });
  } finally {
    // The deletion has freed space, so try again to save the messages.
    if (userId) await retrySavingLegacyMessages(userId, unsavedLegacyMessages);
  }
  // Reject, so that no other user signs in and sees the remaining values after a restart.
  if (!areValuesDeleted) throw new Error('Stored values of the session could not be deleted');
}

/**
 * Deletes all data of the session except the message database. Must stay synchronous: during an
 * `await`, other code could store deleted data again. Returns whether all stored values were
 * deleted. Never throws.
 */
function deleteSessionData(
  userId: string | undefined,
  { keepsUnsyncedData, removesTokens }: { keepsUnsyncedData: boolean; removesTokens: boolean },
): boolean {
  // Keep memories and moments that are not uploaded yet, to restore them when the same user signs
  // in again. This needs the user's id.
  let momentsToRetry: LocalMomentsBackup | undefined;
  if (keepsUnsyncedData && userId) {
    saveUnsyncedMemories(userId);
    momentsToRetry = saveMomentsAndReturnBackupIfFailed();
  }
  if (!keepsUnsyncedData) runCleanUpSteps(getCleanUpStepsOfDeletedAccount(userId));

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
        if (removesTokens) void apiClient.clearToken();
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
    { run: () => momentsToRetry && retrySavingMoments(momentsToRetry) },
    // After the next sign-in, the message database is new, so check again for chats of early app
    // versions that must be copied.
    { run: resetMigrationFlag },
    // Delete the progress of the chat history's upload, so that the upload starts again after the
    // next sign-in.
    { run: resetMigration },
    { run: () => sessionEndHandlers.stopBackgroundMessages?.() },
    { run: () => sessionEndHandlers.cancelMessagesFromBlockedRoles?.() },
    // Emit the event last, because its listeners expect that the data is already deleted.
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

const enqueueSessionDataDeletion = createTaskQueue();

/**
 * Deletes the account's data from the device. Keeps the tokens, unless `removesTokens` is set.
 * Clean-ups run one after another, so a new sign-in waits until the previous user's data is deleted.
 * If the account has changed or `stillValid` returns false, deletes nothing and rejects with
 * AbortedError.
 */
export const clearSessionData = (
  options: ClearSessionDataOptions = {},
  stillValid = () => true,
): Promise<void> => enqueueSessionDataDeletion(() => cleanUpSession(options, stillValid));
