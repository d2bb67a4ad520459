import { keyValueStore } from '@/platform/storage';
import { noteStorageFull } from './storageFull';
import { forgetWaiting, readWaiting, writeWaiting } from './waitingWrites';

/** How the app reads and writes single keys. Errors of the store reach the caller, but for `note`. */
export const SyncStorage = {
  getItem(key: string): string | null {
    return readWaiting(key) ?? keyValueStore.getItem(key);
  },
  setItem(key: string, text: string): void {
    keyValueStore.setItem(key, text);
    forgetWaiting(key);
  },
  /** For what the app can do without: when there is no room for it, everything else goes on. */
  note(key: string, text: string): void {
    try {
      SyncStorage.setItem(key, text);
    } catch {
      noteStorageFull();
    }
  },
  removeItem(key: string): void {
    forgetWaiting(key);
    keyValueStore.removeItem(key);
  },
  getAllKeys(): string[] {
    writeWaiting();
    return keyValueStore.getAllKeys();
  },
};
