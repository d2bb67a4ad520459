import { checkIsLoggedIn, getSignInId } from '@/core/api/storedTokens';
import { removeSessionAndDeviceId } from '@/core/api/tokens';
import { cleanUpSession } from './cleanUpSession';
import type { SessionCleanUpOptions } from './clearSessionData';

/**
 * Whether a session other than the one with the id `previousSignInId` has begun. Returns false if
 * no user is signed in.
 */
export function hasNewSignIn(previousSignInId: string | null): boolean {
  const signInId = getSignInId();
  return signInId !== null && signInId !== previousSignInId;
}

/**
 * Deletes the account's data and the tokens from this device. While a user is signed in, does
 * nothing unless `force` is true.
 *
 * If the session ends before the deletion, for example because another user signs in, deletes
 * nothing and rejects with AbortedError.
 */
export async function clearAllStorage({
  force,
  preserveMoments = true,
}: SessionCleanUpOptions = {}): Promise<void> {
  if (!force && checkIsLoggedIn()) return;
  const signInId = getSignInId();
  await cleanUpSession(
    preserveMoments ? 'signOut' : 'accountDeleted',
    () => getSignInId() === signInId,
  );
  // Another user may have signed in during the deletion. If so, keep the tokens of the new session.
  if (hasNewSignIn(signInId)) return;
  // Remove the tokens even if `cleanUpSession` has done so, because another tab may have refreshed
  // them since. Wait until the removal is on the disk, because a crash before then would restore the
  // tokens.
  await removeSessionAndDeviceId();
}
