import { keyValueStore } from '@/platform/storage';
import { notifyStorageFull } from './storageFull';
import { discardPendingWrite, flushPendingWrites, readPendingOrStoredText } from './pendingWrites';

/**
 * Reads and writes texts in the key-value store. All functions except `note` throw if the store
 * fails.
 */
export const SyncStorage = {
  getItem: (key: string): string | null => readPendingOrStoredText(key),
  setItem(key: string, text: string): void {
    keyValueStore.setItem(key, text);
    discardPendingWrite(key);
  },
  /**
   * Stores a text whose loss would be harmless. If the storage is full, shows a warning instead of
   * throwing.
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
