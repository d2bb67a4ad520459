import { AbortedError, getSessionSignal } from '@/core/events';
import { getUserId } from '@/core/profile';
import { createTaskQueue } from '@/platform/queue';
import { pauseAndDrainContactMemorySync } from '@/roles';
import { resetDatabase_INTERNAL } from '@/store';
import {
  retrySavingMomentsBackup,
  saveMomentsAndReturnBackupIfFailed,
} from '../backup/localMomentsBackup';
import { deleteStoredAndCachedData, type CleanUpReason } from './deleteStoredAndCachedData';
import { saveLegacyMessages, saveUnsyncedMemories } from './saveUnsyncedData';

/**
 * Saves the memories and moments that the server does not have yet, and deletes everything except
 * the message database. Returns whether all stored values were deleted.
 *
 * Must stay synchronous, because data that changes after it was saved would be lost.
 */
function saveAndDeleteValues(userId: string, reason: CleanUpReason): boolean {
  saveUnsyncedMemories(userId);
  const unsavedMoments = saveMomentsAndReturnBackupIfFailed();
  const areValuesDeleted = deleteStoredAndCachedData(userId, reason);
  // If the storage was too full for the moments, they may fit now that other data is deleted.
  if (unsavedMoments) retrySavingMomentsBackup(unsavedMoments);
  return areValuesDeleted;
}

/**
 * Deletes the session's data: first the stored and cached values, then the messages. Keeps what the
 * server does not have yet, unless the account is being deleted.
 */
async function cleanUp(reason: CleanUpReason, stillValid: () => boolean): Promise<void> {
  const signal = getSessionSignal();
  const userId = getUserId();
  const keepsUnsent = reason !== 'accountDeleted';

  // Every successful sign-in resumes the sync of the memories. So do not resume it here, even if
  // the clean-up is cancelled below because another account has signed in.
  await pauseAndDrainContactMemorySync('session-ending');
  const saveLegacyMessagesAgain = keepsUnsent ? await saveLegacyMessages(userId) : undefined;
  if (signal.aborted || userId !== getUserId() || !stillValid()) {
    throw new AbortedError('Account changed during session cleanup');
  }

  const areValuesDeleted =
    keepsUnsent && userId
      ? saveAndDeleteValues(userId, reason)
      : deleteStoredAndCachedData(userId, reason);
  try {
    // If the app closes before this step, no other user sees the messages: the database belongs to
    // its recorded owner, and is deleted when another user signs in.
    await resetDatabase_INTERNAL({ keepsUnsent, userId });
  } finally {
    await saveLegacyMessagesAgain?.();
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
