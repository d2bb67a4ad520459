import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { atomStore, momentsAtom, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { getUploadedFiles } from '@/core/uploads';
import type { MomentItem } from '@/model';
import { findMomentsUploadTime, readLastCloudSync, recordCloudSync } from './cloudSyncRecord';
import {
  downloadBackup,
  extractMomentsJson,
  parseBackupMoments,
  UnusableBackupError,
} from './cloudFiles';
import { mergeMoments } from './mergeMoments';

/**
 * Merges the moments of the cloud into those of this device. If nothing has changed on this device
 * since the last sync, uses the cloud's moments as they are.
 */
function combineWithLocalMoments(userId: string, cloudMoments: MomentItem[]): void {
  // Read the stored text, because `findMomentsUploadTime` compares a hash of this exact text with
  // the last upload.
  const localText = SyncStorage.getItem(STORAGE_KEYS.MOMENTS) ?? '[]';
  const hasLocalChanges = findMomentsUploadTime(userId, localText) === undefined;
  const { wasInSync } = readLastCloudSync(userId);
  atomStore.set(momentsAtom, (localMoments) =>
    hasLocalChanges ? mergeMoments(localMoments, cloudMoments, wasInSync) : cloudMoments,
  );
}

interface CloudBackup {
  url: string;
  /** When the backup was uploaded. NaN if the server has returned an invalid date. */
  uploadTime: number;
}

/**
 * Downloads a backup, and merges its moments (posts in the feed) into the moments on this device.
 * Changes nothing if `mayContinue` returns false after the download.
 */
async function mergeCloudBackup(
  { url, uploadTime }: CloudBackup,
  userId: string,
  mayContinue: () => boolean,
): Promise<'merged' | 'empty' | 'cancelled'> {
  const backup = await downloadBackup(url);
  const momentsText = await extractMomentsJson(backup, userId);
  if (!mayContinue()) return 'cancelled';
  if (!momentsText) return 'empty';

  combineWithLocalMoments(userId, parseBackupMoments(momentsText));
  // Record only the moments of the backup as uploaded. If this device has more moments, the next
  // backup then includes them.
  //
  // If the date of the backup is invalid, `uploadTime` is NaN. The app then treats every later
  // backup as newer.
  recordCloudSync(userId, momentsText, uploadTime);
  return 'merged';
}

/**
 * Whether a backup is newer than the last sync of this device. Throws if this is unknown, because the
 * server has returned an invalid date.
 */
function isNewerThanLastSync(uploadTime: number, lastSyncTime: number | undefined): boolean {
  if (lastSyncTime === undefined) return true;
  if (Number.isNaN(uploadTime)) throw new Error(i18n.t('恢复失败'));
  return uploadTime > lastSyncTime;
}

/**
 * Merges the moments (posts in the feed) of the newest readable cloud backup with those on this
 * device. Skips corrupt backups instead of rejecting, because `uploadMoments` calls this function
 * first, and could otherwise never upload an intact backup.
 */
export async function mergeNewestCloudBackup(stillValid = () => true): Promise<void> {
  const userId = getUserId();
  if (!userId) return;
  const mayContinue = () => stillValid() && getUserId() === userId;
  const { files: newestFirst } = await getUploadedFiles();
  const { time: lastSyncTime } = readLastCloudSync(userId);
  for (const { url, createdAt } of newestFirst) {
    if (!mayContinue()) return;
    const uploadTime = Date.parse(createdAt);
    if (!isNewerThanLastSync(uploadTime, lastSyncTime)) return;
    try {
      const outcome = await mergeCloudBackup({ url, uploadTime }, userId, mayContinue);
      // Continue with an older backup only if this backup has no moments.
      if (outcome !== 'empty') return;
    } catch (error) {
      // Skip a backup that can never be read, and try the next older one.
      if (!(error instanceof UnusableBackupError)) throw error;
    }
  }
}
