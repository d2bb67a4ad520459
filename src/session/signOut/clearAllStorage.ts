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
 * Removes the account's data and tokens from the device. Set `force` if a user is still signed in.
 * Otherwise, nothing is removed.
 */
export async function clearAllStorage({
  force,
  preserveMoments,
}: SessionCleanUpOptions = {}): Promise<void> {
  if (!force && apiClient.getToken()) return;
  // Another user may sign in during the clean-up. In that case, keep the tokens of the new session.
  const signInId = getSignInId();
  const isSameSession = () => getSignInId() === signInId;
  await clearSessionData({ force: true, preserveMoments }, isSameSession);
  if (isSameSession()) await removeSignInTokens();
}
