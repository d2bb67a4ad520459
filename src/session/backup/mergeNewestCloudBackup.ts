import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { momentsAtom, STORAGE_KEYS, store, SyncStorage } from '@/core/state';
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
 * Merges the moments of the cloud into those of this device. If this device has not changed its
 * moments since the last sync, replaces them instead.
 */
function combineWithLocalMoments(userId: string, cloudMoments: MomentItem[]): void {
  // The stored text of `momentsAtom`, which `SyncStorage` keeps up to date.
  const localText = SyncStorage.getItem(STORAGE_KEYS.MOMENTS) ?? '[]';
  const hasLocalChanges = findMomentsUploadTime(userId, localText) === undefined;
  const { wasInSync } = readLastCloudSync(userId);
  store.set(momentsAtom, (localMoments) =>
    hasLocalChanges ? mergeMoments(localMoments, cloudMoments, wasInSync) : cloudMoments,
  );
}

interface CloudBackup {
  url: string;
  /** When the backup was uploaded. NaN if the server has returned an invalid date. */
  uploadTime: number;
}

/**
 * Merges a backup into the moments of this device. Changes nothing if the backup has no moments, or
 * if `mayContinue` returns false after the download.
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
  // Record the moments of the backup, not the combined moments. If the two differ, the combined
  // moments then count as not uploaded, so the next backup contains them.
  //
  // JSON stores the time NaN as null. Every later backup then counts as newer.
  recordCloudSync(userId, momentsText, uploadTime);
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
  for (const { url, createdAt } of newestFirst) {
    if (!mayContinue()) return;
    const uploadTime = Date.parse(createdAt);
    if (lastSyncTime !== undefined) {
      // Without a date, it is unknown whether the backup is newer than the moments of this device.
      if (Number.isNaN(uploadTime)) throw new Error(i18n.t('恢复失败'));
      if (uploadTime <= lastSyncTime) return;
    }
    try {
      const outcome = await mergeCloudBackup({ url, uploadTime }, userId, mayContinue);
      // Older backups matter only if the newest one has no moments.
      if (outcome !== 'empty') return;
    } catch (error) {
      // Skip a backup that can never be read, and try the next older one.
      if (!(error instanceof UnusableBackupError)) throw error;
    }
  }
}
