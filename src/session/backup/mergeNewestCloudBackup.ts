import { getUserId } from '@/core/profile';
import { momentsAtom, STORAGE_KEYS, store, SyncStorage } from '@/core/state';
import { getUploadedFiles, type UploadedFile } from '@/core/uploads';
import { findMomentsUploadTime, readLastCloudSync, recordCloudSync } from './cloudSyncRecord';
import {
  downloadBackup,
  isBackupNewer,
  parseBackupMoments,
  readBackupMoments,
  UnusableBackupError,
} from './cloudFiles';
import { mergeMoments } from './mergeMoments';

/**
 * Merges a backup into the moments of this device. Resolves to false, without a change, if the
 * backup has no moments or the account has changed.
 */
async function mergeBackup(
  { url, createdAt }: UploadedFile,
  userId: string,
  isSameAccount: () => boolean,
): Promise<boolean> {
  const backup = await downloadBackup(url);
  const momentsText = await readBackupMoments(backup, userId);
  if (!momentsText || !isSameAccount()) return false;

  const cloudMoments = parseBackupMoments(momentsText);
  const localText = SyncStorage.getItem(STORAGE_KEYS.MOMENTS) ?? '[]';
  const hasLocalChanges = findMomentsUploadTime(userId, localText) === undefined;
  const { wasInSync } = readLastCloudSync(userId);
  store.set(momentsAtom, (localMoments) =>
    hasLocalChanges ? mergeMoments(localMoments, cloudMoments, wasInSync) : cloudMoments,
  );
  recordCloudSync(userId, momentsText, Date.parse(createdAt));
  return true;
}

/**
 * Merges the newest cloud backup into the moments of this device, if another device has uploaded it
 * since the last sync. Rejects, without a change, if the backups cannot be fetched. Resolves
 * without a change if the account changes or `stillValid` returns false.
 */
export async function mergeNewestCloudBackup(stillValid = () => true): Promise<void> {
  const userId = getUserId();
  if (!userId) return;
  const isSameAccount = () => stillValid() && getUserId() === userId;
  const { files: newestFirst } = await getUploadedFiles();
  const { time: lastSyncTime } = readLastCloudSync(userId);
  for (const backup of newestFirst) {
    if (!isSameAccount()) return;
    if (lastSyncTime !== undefined && !isBackupNewer(backup.createdAt, lastSyncTime)) return;
    try {
      const isMerged = await mergeBackup(backup, userId, isSameAccount);
      if (isMerged) return;
    } catch (error) {
      // Skip a backup that can never be read, and try the next older one.
      if (!(error instanceof UnusableBackupError)) throw error;
    }
  }
}
