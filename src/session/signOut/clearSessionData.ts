import { checkIsLoggedIn } from '@/core/api';
import { cleanUpSession } from './cleanUpSession';

export interface SessionCleanUpOptions {
  /**
   * Whether to delete the data even if tokens are stored. By default, the function then does
   * nothing, because a user is signed in.
   */
  force?: boolean;
  /**
   * Pass false only if the account itself is deleted. By default, moments, messages and memories
   * that the server does not have yet are kept for the user's next sign-in.
   */
  preserveMoments?: boolean;
}

/**
 * Deletes the previous account's data from this device, but keeps the tokens. While a user is
 * signed in, does nothing unless `force` is true.
 *
 * Rejects if the deletion fails. If `stillValid` returns false or the account changes before the
 * deletion, deletes nothing and rejects with AbortedError.
 */
export async function clearSessionData(
  { force, preserveMoments = true }: SessionCleanUpOptions = {},
  stillValid = () => true,
): Promise<void> {
  if (!force && checkIsLoggedIn()) return;
  await cleanUpSession(preserveMoments ? 'otherAccountSignedIn' : 'accountDeleted', stillValid);
}
