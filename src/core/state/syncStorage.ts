import { keyValueStore } from '@/platform/storage';
import { notifyStorageFull } from './storageFull';
import { discardPendingWrite, flushPendingWrites, readPendingOrStoredText } from './pendingWrites';

/**
 * Reads and writes strings in the key-value store. All functions except `trySetItem` throw an error
 * if the store fails.
 */
export const SyncStorage = {
  getItem: (key: string): string | null => readPendingOrStoredText(key),
  setItem(key: string, text: string): void {
    keyValueStore.setItem(key, text);
    discardPendingWrite(key);
  },
  /**
   * Stores a string that may be lost without harm. If this fails, does not throw, but warns the
   * user once that the storage is full, because more important changes may be lost, too.
   */
  trySetItem(key: string, text: string): void {
    try {
      SyncStorage.setItem(key, text);
    } catch {
      notifyStorageFull();
    }
  },
  removeItem(key: string): void {
    discardPendingWrite(key);
    keyValueStore.removeItem(key);
  },
  getAllKeys(): string[] {
    flushPendingWrites();
    return keyValueStore.getAllKeys();
  },
};
