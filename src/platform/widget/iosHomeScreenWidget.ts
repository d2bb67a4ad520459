import { requireOptionalNativeModule } from 'expo';
import { Paths } from 'expo-file-system';
import type { HomeScreenWidget } from './types';

/**
 * The native module for the storage that the app shares with its widget. On iPhones, this storage
 * is called an "app group".
 */
interface AppGroupModule {
  setValue(key: string, text: string): unknown;
  reloadTimelines(kind: string): unknown;
}

const getAppGroupModule = () => requireOptionalNativeModule<AppGroupModule>('AppGroupModule');

function findCacheDirectory(): string | null {
  // TypeScript sees the library's types for browsers, in which containers have no `uri`, so this
  // needs a cast.
  const containers = Paths.appleSharedContainers as unknown as Record<string, { uri: string }>;
  // There is only one app group, so use the first container.
  const [container] = Object.values(containers);
  return container ? `${container.uri.replace(/\/$/, '')}/widget_cache/` : null;
}

async function setValue(key: string, text: string): Promise<void> {
  await getAppGroupModule()?.setValue(key, text);
}

export const iosHomeScreenWidget: HomeScreenWidget = {
  cacheDirectory: findCacheDirectory(),
  canReadAppFiles: false,
  setValue,
  setMessage: setValue,
  async reload() {
    await getAppGroupModule()?.reloadTimelines('MessageWidget');
  },
};
