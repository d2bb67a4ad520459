import { keyValueStore } from '@/platform/storage';
import { forgetWaiting, writeIfWaiting, writeWaiting } from './waitingWrites';

/** How the app reads and writes single keys. Errors of the store reach the caller. */
export const SyncStorage = {
  getItem(key: string): string | null {
    writeIfWaiting(key);
    return keyValueStore.getItem(key);
  },
  setItem(key: string, text: string): void {
    forgetWaiting(key);
    keyValueStore.setItem(key, text);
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
