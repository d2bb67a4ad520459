import { SyncStorage } from '@/core/state';

/*
 * Earlier versions kept one sync record for each chat in the key-value store. Nobody reads them
 * any more; they are only cleared away.
 */

const PREFIX = 'sync_meta:';

export const deleteSyncMeta = (chatId: string): void => SyncStorage.removeItem(PREFIX + chatId);

export function clearAllSyncMeta(): void {
  for (const key of SyncStorage.getAllKeys()) {
    if (key.startsWith(PREFIX)) SyncStorage.removeItem(key);
  }
}
