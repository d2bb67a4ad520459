import { settings } from '@/platform/settings';
import { APP_ID } from '../app';
import { loadBuiltInConfig } from './loadBuiltInConfig';
import type { RemoteConfig } from './types';

/**
 * Fetches the value of a key from Corvel, the configuration service. Resolves to undefined if the
 * service does not know the key. Does not use the API client, whose headers identify the user.
 */
export async function getCrvConfig<K extends keyof RemoteConfig>(
  key: K,
): Promise<RemoteConfig[K] | undefined> {
  // Browsers download the built-in values separately. Start the download now, so that the values
  // are available if the device is offline later. Ignore an error, because `loadBuiltInConfig` is
  // called again when a value is needed.
  void loadBuiltInConfig().catch(() => undefined);
  const response = await fetch(`${settings.configUrl}/api/configs/dynamicGet`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ appId: APP_ID, keys: [key] }),
  });
  if (!response.ok) throw new Error(`Configuration request failed with status ${response.status}`);
  const { data } = (await response.json()) as { data: Partial<RemoteConfig> };
  return data[key];
}
