import { SyncStorage } from '@/core/state';

/*
 * Earlier app versions stored a sync record for each chat in the key-value store. These records are
 * not used any more, only deleted.
 */

const LEGACY_CHAT_SYNC_STATE_KEY_PREFIX = 'sync_meta:';

export const deleteSyncMeta = (chatId: string): void =>
  SyncStorage.removeItem(LEGACY_CHAT_SYNC_STATE_KEY_PREFIX + chatId);

export function clearAllSyncMeta(): void {
  for (const key of SyncStorage.getAllKeys()) {
    if (key.startsWith(LEGACY_CHAT_SYNC_STATE_KEY_PREFIX)) SyncStorage.removeItem(key);
  }
}
