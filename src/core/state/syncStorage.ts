import { keyValueStore } from '@/platform/storage';

/** How the app reads and writes single keys. Errors of the store reach the caller. */
export const SyncStorage = {
  getItem: (key: string): string | null => keyValueStore.getItem(key),
  setItem: (key: string, text: string): void => keyValueStore.setItem(key, text),
  removeItem: (key: string): void => keyValueStore.removeItem(key),
  getAllKeys: (): string[] => keyValueStore.getAllKeys(),
};
