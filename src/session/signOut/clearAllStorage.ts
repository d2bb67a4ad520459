import { apiClient } from '@/core/api';
import { clearSessionData, type SessionCleanUpOptions } from './clearSessionData';

/** Removes the tokens from the device and from the home-screen widget. */
export async function removeTokens(): Promise<void> {
  // The tokens are removed immediately, but the change reaches the disk later. Wait for it, because
  // a crash before then would restore the tokens.
  await apiClient.clearToken();
}

/**
 * Removes the account's data and tokens from the device. While a user is signed in, does nothing
 * unless `force` is set.
 */
export async function clearAllStorage({
  force,
  preserveMoments,
}: SessionCleanUpOptions = {}): Promise<void> {
  const token = apiClient.getToken();
  if (!force && token) return;
  // False if a user has signed in during the clean-up. The tokens of the new session must be kept.
  const hasSameToken = () => apiClient.getToken() === token;
  await clearSessionData({ force: true, preserveMoments }, hasSameToken);
  if (hasSameToken()) await removeTokens();
}
