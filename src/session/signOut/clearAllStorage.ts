import { apiClient } from '@/core/api';
import { getSignInId } from '@/core/api/storedTokens';
import { clearSessionData, type SessionCleanUpOptions } from './clearSessionData';

/** Removes the tokens from the device and from the home-screen widget. */
export async function removeSignInTokens(): Promise<void> {
  // The tokens are removed immediately, but the change reaches the disk later. Wait for it, because
  // a crash before then would restore the tokens.
  await apiClient.clearToken();
}

/**
 * Whether a user has signed in since the session with the id `previousSignInId` began. Returns false
 * if that session was only signed out.
 */
export function hasNewSignIn(previousSignInId: string | null): boolean {
  const signInId = getSignInId();
  return signInId !== null && signInId !== previousSignInId;
}

/**
 * Removes the account's data and tokens from the device. If a user is still signed in, does nothing
 * unless `force` is set.
 */
export async function clearAllStorage({
  force,
  preserveMoments = true,
}: SessionCleanUpOptions = {}): Promise<void> {
  if (!force && apiClient.getToken()) return;
  const signInId = getSignInId();
  const isSameSession = () => getSignInId() === signInId;
  // If the account itself is deleted (`preserveMoments` is false), keep the tokens until its chats are
  // deleted. If the app closes before then, the server rejects the tokens at the next start, and the
  // app deletes the remaining chats.
  const removesTokens = preserveMoments;
  await clearSessionData({ force: true, preserveMoments, removesTokens }, isSameSession);
  // Another user may have signed in during the clean-up. If so, keep the tokens of the new session.
  if (hasNewSignIn(signInId)) return;
  // Remove the tokens even if `clearSessionData` has done so, because another tab may have just
  // refreshed them. This also waits until the removal has reached the disk.
  await removeSignInTokens();
}
