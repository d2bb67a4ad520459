import { removeSessionAndDeviceId } from '@/core/api/tokens';
import { runAllDespiteErrors } from '@/core/diagnostics';
import { abortAllRunningTasksOfSession, appEvents, EVENTS } from '@/core/events';
import { resetProfileLoaded } from '@/core/profile';
import { KEYS_KEPT_AT_LOGOUT, resetAll, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { deleteUnsentMemories } from '@/roles';
import { resetMigration, resetMigrationFlag } from '@/store/migration';
import { deleteLocalMomentsBackup } from '../backup/localMomentsBackup';
import { clearAllHistory } from '../chats/clearHistory';
import { sessionEndHandlers } from './registerSessionEndHandlers';

/** Why the data of a session is deleted. */
export type CleanUpReason =
  | 'signOut'
  /** Another account has signed in. The stored tokens belong to that account, so they are kept. */
  | 'otherAccountSignedIn'
  /**
   * Nothing is kept for the user's next sign-in. The caller removes the tokens last. If the app
   * closes before then, the server rejects the tokens at the next start, and the app deletes the
   * remaining data.
   */
  | 'accountDeleted';

/**
 * Runs all steps in order, even if one of them throws, so that as little data as possible is left
 * for the next user. Returns whether all steps have succeeded.
 */
const runSteps = (...steps: (() => void)[]): boolean =>
  runAllDespiteErrors(steps, { module: 'session', operation: 'cleanUp' });

/** Deletes what a normal sign-out keeps on the device for the user's next sign-in. */
function deleteDataKeptForNextSignIn(userId: string | undefined): void {
  runSteps(deleteLocalMomentsBackup, () => sessionEndHandlers.deleteLastPost?.());
  if (!userId) return;
  runSteps(
    () => deleteUnsentMemories(userId),
    () => sessionEndHandlers.deletePendingCalls?.(userId),
    () => sessionEndHandlers.deleteGiftOrders?.(userId),
  );
}

/**
 * Ends all work of the session, and deletes its data except the message database. Returns whether
 * all stored values were deleted. Never throws.
 *
 * This function and all its steps must stay synchronous. During an `await`, other code could store
 * deleted data again.
 */
export function deleteStoredAndCachedData(
  userId: string | undefined,
  reason: CleanUpReason,
): boolean {
  abortAllRunningTasksOfSession();
  if (reason === 'accountDeleted') deleteDataKeptForNextSignIn(userId);
  // Remove the tokens before the data. Otherwise, if the app closed in between, its next start
  // would open the session without the moments (posts), and the next upload would replace the
  // moments in the cloud. `clearAllStorage` waits until the removal has been written to the disk.
  if (reason === 'signOut') runSteps(() => void removeSessionAndDeviceId());

  // Delete the draft's image before the draft, which contains the image's path.
  runSteps(() => sessionEndHandlers.deleteDraftImage?.());
  const keysToDelete = Object.values(STORAGE_KEYS).filter(
    (key) => !KEYS_KEPT_AT_LOGOUT.includes(key),
  );
  const areValuesDeleted = runSteps(
    ...keysToDelete.map((key) => () => SyncStorage.removeItem(key)),
  );
  runSteps(resetProfileLoaded, resetAll, () => sessionEndHandlers.deleteBubbleStyles?.());
  const areLegacyChatsDeleted = runSteps(clearAllHistory);

  runSteps(
    // Stop copying the chats of early app versions into the message database, because the caller
    // deletes the database next. The next session copies all chats again.
    resetMigrationFlag,
    // Reset the upload progress of the chat history, so that the next session uploads all messages.
    resetMigration,
    () => sessionEndHandlers.stopBackgroundMessages?.(),
    () => sessionEndHandlers.cancelMessagesFromAllBlockedRoles?.(),
    // Emit the event last, because its listeners expect the data to be deleted already.
    () => void appEvents.emit(EVENTS.LOGOUT),
  );
  return areValuesDeleted && areLegacyChatsDeleted;
}
