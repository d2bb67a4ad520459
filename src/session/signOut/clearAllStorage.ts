import { apiClient } from '@/core/api';
import { syncGeneralDataToWidget } from '@/core/widget';
import { clearSessionData, type CleanUpOptions } from './clearSessionData';

/** Removes the tokens from the device and from the home-screen widget. */
export async function removeTokens(): Promise<void> {
  // Removes the tokens at once. The promise waits until a crash cannot bring them back.
  const removal = apiClient.clearToken();
  void syncGeneralDataToWidget();
  await removal;
}

/** Removes the account's data and its tokens from the device. */
export async function clearAllStorage({
  force,
  preserveMoments,
}: CleanUpOptions = {}): Promise<void> {
  const token = apiClient.getToken();
  if (!force && token) return;
  // A sign-in during the clean-up replaces the token. The new session must stay.
  const hasSameToken = () => apiClient.getToken() === token;
  await clearSessionData({ force: true, preserveMoments }, hasSameToken);
  if (hasSameToken()) await removeTokens();
}
