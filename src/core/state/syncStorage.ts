import { keyValueStore } from '@/platform/storage';
import { notifyStorageFull } from './storageFull';
import { discardPendingWrite, flushPendingWrites, readPendingOrStoredText } from './pendingWrites';

/**
 * Reads and writes texts in the key-value store. If the store fails, all functions throw an error,
 * except `note`, which is for unimportant texts.
 */
export const SyncStorage = {
  getItem: (key: string): string | null => readPendingOrStoredText(key),
  setItem(key: string, text: string): void {
    keyValueStore.setItem(key, text);
    discardPendingWrite(key);
  },
  /**
   * Stores a text that may be lost without harm. If the storage is full, shows the user a warning,
   * but does not throw.
   */
  note(key: string, text: string): void {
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
