import { SyncStorage } from '@/core/state';
import { clearAllSyncMeta } from '@/store/sync';

/**
 * Returns the key under which early app versions stored a chat in the key-value store. They stored
 * the list of chats in the same way, with the id "list".
 */
export const getLegacyChatStorageKey = (chatId: string): string => `chat:${chatId}`;

export const getLegacyChatStorageKeys = (): string[] =>
  SyncStorage.getAllKeys().filter((key) => key.startsWith(getLegacyChatStorageKey('')));

export const clearChatListStorage = (): void =>
  SyncStorage.removeItem(getLegacyChatStorageKey('list'));

/**
 * Removes all chats and their sync state from the key-value store, where early app versions stored
 * them.
 */
export function clearAllHistory(): void {
  getLegacyChatStorageKeys().forEach(SyncStorage.removeItem);
  clearAllSyncMeta();
}

/** Returns all entries of the key-value store, for the storage viewer of the developer tools. */
export const getAllStorageValues = (): { key: string; value: string }[] =>
  SyncStorage.getAllKeys().map((key) => ({ key, value: SyncStorage.getItem(key) ?? '' }));
