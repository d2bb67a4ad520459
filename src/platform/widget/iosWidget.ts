import { requireOptionalNativeModule } from 'expo';
import { Paths } from 'expo-file-system';
import type { WidgetClient } from './types';

/** Native module for the app group, whose storage the app shares with the widget. */
interface AppGroupModule {
  setValue(key: string, text: string): unknown;
  reloadTimelines(kind: string): unknown;
}

const getAppGroupModule = () => requireOptionalNativeModule<AppGroupModule>('AppGroupModule');

function findCacheDirectory(): string | null {
  // The cast is necessary, because the type check uses the library's types for browsers, which have
  // no `uri`.
  const containers = Paths.appleSharedContainers as unknown as Record<string, { uri: string }>;
  // There is only one app group, so use the first container.
  const [container] = Object.values(containers);
  return container ? `${container.uri.replace(/\/$/, '')}/widget_cache/` : null;
}

async function setValue(key: string, text: string): Promise<void> {
  await getAppGroupModule()?.setValue(key, text);
}

export const iosWidget: WidgetClient = {
  cacheDirectory: findCacheDirectory(),
  canReadAppFiles: false,
  setValue,
  setMessage: setValue,
  async reload() {
    await getAppGroupModule()?.reloadTimelines('MessageWidget');
  },
};
