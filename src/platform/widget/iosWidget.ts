import { requireOptionalNativeModule } from 'expo';
import { Paths } from 'expo-file-system';
import type { WidgetHost } from './types';

/** Native module for the app group, whose storage the app shares with the widget. */
interface AppGroupModule {
  setValue(key: string, text: string): unknown;
  reloadTimelines(kind: string): unknown;
}

const getAppGroup = () => requireOptionalNativeModule<AppGroupModule>('AppGroupModule');

function findCacheDirectory(): string | null {
  // The library's type lacks the containers' names, which are the ids of the app groups.
  const groups = Paths.appleSharedContainers as unknown as Record<string, { uri: string }>;
  const [group] = Object.values(groups);
  return group ? `${group.uri.replace(/\/$/, '')}/widget_cache/` : null;
}

async function setValue(key: string, text: string): Promise<void> {
  await getAppGroup()?.setValue(key, text);
}

export const iosWidget: WidgetHost = {
  cacheDirectory: findCacheDirectory(),
  readsAppFiles: false,
  setValue,
  setMessage: setValue,
  async reload() {
    await getAppGroup()?.reloadTimelines('MessageWidget');
  },
};
