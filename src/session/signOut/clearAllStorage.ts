import { apiClient } from '@/core/api';
import { syncGeneralDataToWidget } from '@/core/widget';
import { clearSessionData, type CleanUpOptions } from './clearSessionData';

/** Removes the tokens from the device and from the home-screen widget. */
export async function removeTokens(): Promise<void> {
  // The tokens are removed immediately. The promise resolves when a crash can no longer restore
  // them.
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
  // Whether nobody has signed in during the clean-up. Otherwise, keep the tokens of the new
  // session.
  const hasSameToken = () => apiClient.getToken() === token;
  await clearSessionData({ force: true, preserveMoments }, hasSameToken);
  if (hasSameToken()) await removeTokens();
}
