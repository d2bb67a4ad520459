import { SyncStorage } from '@/core/state';
import { clearAllSyncMeta } from '@/store/sync';

/** Earlier versions kept each chat, and the list of chats, under a key of its own. */
export const legacyChatKey = (chatId: string): string => `chat:${chatId}`;

export const clearChatListStorage = (): void => SyncStorage.removeItem(legacyChatKey('list'));

/** Removes what the key-value store holds of all chats. */
export function clearAllHistory(): void {
  SyncStorage.getAllKeys()
    .filter((key) => key.startsWith(legacyChatKey('')))
    .forEach(SyncStorage.removeItem);
  clearAllSyncMeta();
}

/** Everything in the key-value store, for the storage viewer. */
export const getAllStorageValues = (): { key: string; value: string }[] =>
  SyncStorage.getAllKeys().map((key) => ({ key, value: SyncStorage.getItem(key) ?? '' }));
