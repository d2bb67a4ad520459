import { apiClient } from '@/core/api';
import { clearSessionData, type SessionCleanUpOptions } from './clearSessionData';

/** Removes the tokens from the device and from the home-screen widget. */
export async function removeTokens(): Promise<void> {
  // The tokens are removed immediately, but the change reaches the disk later. Wait for it, because
  // a crash before then would restore the tokens.
  await apiClient.clearToken();
}

/** Removes the account's data and its tokens from the device. */
export async function clearAllStorage({
  force,
  preserveMoments,
}: SessionCleanUpOptions = {}): Promise<void> {
  const token = apiClient.getToken();
  if (!force && token) return;
  // Whether the tokens are still those of the ended session. If a user has signed in during the
  // clean-up, keep the new tokens.
  const hasSameToken = () => apiClient.getToken() === token;
  await clearSessionData({ force: true, preserveMoments }, hasSameToken);
  if (hasSameToken()) await removeTokens();
}
