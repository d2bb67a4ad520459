import { getUserId } from '@/core/profile';
import { momentsAtom, STORAGE_KEYS, store, SyncStorage } from '@/core/state';
import { getUploadedFiles, type UploadedFile } from '@/core/uploads';
import { findMomentsUploadTime, readLastCloudSync, recordCloudSync } from './cloudSyncRecord';
import {
  downloadBackup,
  isBackupNewer,
  parseBackupMoments,
  readBackupMomentsText,
  UnusableBackupError,
} from './cloudFiles';
import { mergeMoments } from './mergeMoments';

/**
 * Merges a backup into the moments of this device. Changes nothing if the backup has no moments, or
 * if `mayContinue` returns false after the download.
 */
async function mergeCloudBackup(
  { url, createdAt }: UploadedFile,
  userId: string,
  mayContinue: () => boolean,
): Promise<'merged' | 'empty' | 'cancelled'> {
  const backup = await downloadBackup(url);
  const momentsText = await readBackupMomentsText(backup, userId);
  if (!mayContinue()) return 'cancelled';
  if (!momentsText) return 'empty';

  const cloudMoments = parseBackupMoments(momentsText);
  const localText = SyncStorage.getItem(STORAGE_KEYS.MOMENTS) ?? '[]';
  const hasLocalChanges = findMomentsUploadTime(userId, localText) === undefined;
  const { wasInSync } = readLastCloudSync(userId);
  store.set(momentsAtom, (localMoments) =>
    hasLocalChanges ? mergeMoments(localMoments, cloudMoments, wasInSync) : cloudMoments,
  );
  // Record the moments of the backup, not the merged moments. If the two differ, the merged moments
  // then count as not uploaded, so the next backup contains them.
  //
  // If `createdAt` is invalid, the recorded time is NaN, and every later backup counts as newer.
  recordCloudSync(userId, momentsText, Date.parse(createdAt));
  return 'merged';
}

/**
 * Merges the newest cloud backup into the moments of this device, if another device has uploaded it
 * since the last sync. Rejects, without a change, if the backups cannot be fetched. Resolves
 * without a change if the account changes or `stillValid` returns false.
 */
export async function mergeNewestCloudBackup(stillValid = () => true): Promise<void> {
  const userId = getUserId();
  if (!userId) return;
  const mayContinue = () => stillValid() && getUserId() === userId;
  const { files: newestFirst } = await getUploadedFiles();
  const { time: lastSyncTime } = readLastCloudSync(userId);
  for (const backup of newestFirst) {
    if (!mayContinue()) return;
    if (lastSyncTime !== undefined && !isBackupNewer(backup.createdAt, lastSyncTime)) return;
    try {
      const outcome = await mergeCloudBackup(backup, userId, mayContinue);
      // Older backups matter only if the newest one has no moments.
      if (outcome !== 'empty') return;
    } catch (error) {
      // Skip a backup that can never be read, and try the next older one.
      if (!(error instanceof UnusableBackupError)) throw error;
    }
  }
}
