import { apiClient } from '@/core/api';
import { syncGeneralDataToWidget } from '@/core/widget';
import { clearSessionData, type CleanUpOptions } from './clearSessionData';

/** Forgets the tokens, here and in the home-screen widget. */
export async function forgetTokens(): Promise<void> {
  const isGone = apiClient.clearToken();
  void syncGeneralDataToWidget();
  await isGone;
}

/** Removes what the device holds of the account, the tokens included. */
export async function clearAllStorage({ force, preserveMoments }: CleanUpOptions = {}) {
  const token = apiClient.getToken();
  if (!force && token) return;
  // Whoever signs in meanwhile keeps what is theirs.
  const isOurs = () => apiClient.getToken() === token;
  await clearSessionData({ force: true, preserveMoments }, isOurs);
  if (isOurs()) await forgetTokens();
}
