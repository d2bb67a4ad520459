import { atomStore, momentsAtom, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { BackupMoments } from './backupData';
import { areMomentsInCloud, readLastCloudSync, recordCloudSync } from './cloudSyncRecord';
import { mergeMoments } from './mergeMoments';

export interface CloudBackup extends BackupMoments {
  /** In milliseconds. NaN if the server has sent no valid date, which normally never happens. */
  uploadTime: number;
}

/** Adds the moments in the backup to those on this device. Deletes no moments. */
function addMoments({ moments }: CloudBackup): void {
  const wasInSync = () => false;
  atomStore.set(momentsAtom, (localMoments) => mergeMoments(localMoments, moments, wasInSync));
}

/**
 * Merges a cloud backup into the moments on this device, and records them as synced. Leaves out
 * moments that were deleted on either side since the last sync.
 */
export function mergeCloudBackup(userId: string, backup: CloudBackup): void {
  // A backup without a date may be older than the last sync, so a full merge could delete newer
  // moments from this device. `recordCloudSync` needs the date, too, so the next upload merges the
  // backup again.
  if (Number.isNaN(backup.uploadTime)) {
    addMoments(backup);
    return;
  }
  // `SyncStorage` returns the latest moments of `momentsAtom`, even if they are not on the disk yet.
  const localJson = SyncStorage.getItem(STORAGE_KEYS.MOMENTS) ?? '[]';
  const hasLocalChanges = !areMomentsInCloud(userId, localJson);
  const { wasInSync } = readLastCloudSync(userId);
  atomStore.set(momentsAtom, (localMoments) =>
    hasLocalChanges ? mergeMoments(localMoments, backup.moments, wasInSync) : backup.moments,
  );
  // Record only the backup's moments as uploaded, not the merged list. Otherwise, the app would not
  // upload moments that exist only on this device.
  recordCloudSync(userId, backup.momentsJson, backup.uploadTime);
}
