import { settings } from '@/platform/settings';
import { APP_ID } from '../app';
import { loadBuiltIn } from './loadBuiltIn';
import type { RemoteConfig } from './types';

/**
 * Reads one key from the configuration service, which knows no users: none of the API client's
 * headers go there. A key that it does not know gives nothing.
 */
export async function getCrvConfig<K extends keyof RemoteConfig>(
  key: K,
): Promise<RemoteConfig[K] | undefined> {
  // What stands in for the service must be here before the network is gone.
  void loadBuiltIn().catch(() => undefined);
  const reply = await fetch(`${settings.configUrl}/api/configs/dynamicGet`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ appId: APP_ID, keys: [key] }),
  });
  if (!reply.ok) throw new Error(`Configuration request failed with status ${reply.status}`);
  const { data } = (await reply.json()) as { data: Partial<RemoteConfig> };
  return data[key];
}
