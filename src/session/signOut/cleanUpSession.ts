import { AbortedError, getSessionSignal } from '@/core/events';
import { getUserId } from '@/core/profile';
import { createTaskQueue } from '@/platform/queue';
import { pauseAndDrainContactMemorySync } from '@/roles';
import { resetDatabase_INTERNAL } from '@/store';
import {
  retrySavingMomentsBackup,
  saveMomentsAndReturnBackupIfFailed,
  type LocalMomentsBackup,
} from '../backup/localMomentsBackup';
import { deleteStoredAndCachedData, type CleanUpReason } from './deleteStoredAndCachedData';
import {
  copyLegacyMessagesToDatabase,
  saveLegacyMessages,
  saveUnsyncedMemories,
} from './saveUnsyncedData';

/**
 * Deletes the session's data: first the stored and cached values, then the messages. Keeps what the
 * server does not have yet, unless the account is being deleted.
 */
async function cleanUp(reason: CleanUpReason, stillValid: () => boolean): Promise<void> {
  const signal = getSessionSignal();
  const userId = getUserId();
  const keepsUnsyncedData = reason !== 'accountDeleted';

  // Do not resume the sync of the memories in this function, even if the clean-up is cancelled
  // below because another account has signed in. Every successful sign-in resumes the sync.
  await pauseAndDrainContactMemorySync('session-ending');
  const uncopiedMessages = keepsUnsyncedData ? await copyLegacyMessagesToDatabase() : [];
  if (userId) await saveLegacyMessages(userId, uncopiedMessages);
  if (signal.aborted || userId !== getUserId() || !stillValid()) {
    throw new AbortedError('Account changed during session cleanup');
  }

  // Do not `await` anything between the saving and the deletion, because data that changes in the
  // meantime would be lost.
  let unsavedMoments: LocalMomentsBackup | undefined;
  if (keepsUnsyncedData && userId) {
    saveUnsyncedMemories(userId);
    unsavedMoments = saveMomentsAndReturnBackupIfFailed();
  }
  const areValuesDeleted = deleteStoredAndCachedData(userId, reason);
  // If the storage was too full for the moments, they may fit now that other data is deleted.
  if (unsavedMoments) retrySavingMomentsBackup(unsavedMoments);

  try {
    // If the app closes before this step, no other user sees the messages: the database belongs to
    // its recorded owner, and is deleted when another user signs in.
    await resetDatabase_INTERNAL({ keepsUnsent: keepsUnsyncedData, userId });
  } finally {
    // Save the messages again, because the first attempt may have failed on a full disk. The
    // deletion has freed space.
    if (userId) await saveLegacyMessages(userId, uncopiedMessages);
  }
  // Reject, so that no other user signs in and sees the remaining values after a restart.
  if (!areValuesDeleted) throw new Error('Stored values of the session could not be deleted');
}

const enqueue = createTaskQueue();

/**
 * Deletes the session's data from the device. Clean-ups run one after another, so a new sign-in
 * waits until the previous user's data is deleted.
 *
 * If `stillValid` returns false or the account changes before the deletion, deletes nothing and
 * rejects with AbortedError.
 */
export const cleanUpSession = (reason: CleanUpReason, stillValid: () => boolean): Promise<void> =>
  enqueue(() => cleanUp(reason, stillValid));
