import { apiClient } from '@/core/api';
import { syncGeneralDataToWidget } from '@/core/widget';
import { clearSessionData, type CleanUpOptions } from './clearSessionData';

/** Forgets the tokens, here and in the home-screen widget. */
export function forgetTokens(): void {
  apiClient.clearToken();
  void syncGeneralDataToWidget();
}

/** Removes what the device holds of the account, the tokens included. */
export async function clearAllStorage({ force, preserveMoments }: CleanUpOptions = {}) {
  const token = apiClient.getToken();
  if (!force && token) return;
  // Whoever signs in meanwhile keeps what is theirs.
  const isOurs = () => apiClient.getToken() === token;
  await clearSessionData({ force: true, preserveMoments }, isOurs);
  if (isOurs()) forgetTokens();
}
