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

/** The moments (posts in the feed) of a cloud backup. */
interface CloudMoments {
  json: string;
  moments: MomentItem[];
}

/**
 * Downloads the moments of a backup. Resolves to undefined if the backup has no moments, or if it
 * is corrupt or deleted.
 */
async function downloadMoments(url: string, userId: string): Promise<CloudMoments | undefined> {
  try {
    const backup = await downloadBackup(url);
    const json = await extractMomentsJson(backup, userId);
    return json ? { json, moments: parseBackupMoments(json) } : undefined;
  } catch (error) {
    if (error instanceof UnusableBackupError) return undefined;
    throw error;
  }
}

/**
 * Merges the moments in the cloud backup into those on this device, and records them as synced.
 * Leaves out moments that were deleted on either side since the last sync.
 */
function mergeMomentsSinceLastSync(userId: string, cloud: CloudMoments, uploadTime: number): void {
  // `SyncStorage` returns the latest moments of `momentsAtom`, even if they are not on the disk yet.
  const localJson = SyncStorage.getItem(STORAGE_KEYS.MOMENTS) ?? '[]';
  const hasLocalChanges = findMomentsUploadTime(userId, localJson) === undefined;
  const { wasInSync } = readLastCloudSync(userId);
  atomStore.set(momentsAtom, (localMoments) =>
    hasLocalChanges ? mergeMoments(localMoments, cloud.moments, wasInSync) : cloud.moments,
  );
  // Record only the moments in the cloud backup. If this device has more moments, they then count
  // as not uploaded, and the next backup includes them.
  recordCloudSync(userId, cloud.json, uploadTime);
}

/** Adds the moments in the cloud backup to those on this device, without deleting any. */
function addCloudMoments(cloud: CloudMoments): void {
  // `mergeMoments` deletes moments that were in sync and are now missing on one side. Treat no
  // moment as synced, so that none is deleted.
  const wasInSync = () => false;
  atomStore.set(momentsAtom, (localMoments) =>
    mergeMoments(localMoments, cloud.moments, wasInSync),
  );
}

/**
 * Merges the newest cloud backup into the moments (posts in the feed) of this device, unless the
 * device has already done so. Skips backups that are corrupt or have no moments.
 *
 * Rejects if the server or a download fails. If the account has changed or `stillValid` returns
 * false, changes nothing and resolves.
 */
export async function mergeNewestCloudBackup(stillValid = () => true): Promise<void> {
  const userId = getUserId();
  if (!userId) return;
  const mayContinue = () => stillValid() && getUserId() === userId;
  const { files: newestFirst } = await getUploadedFiles();
  const { time: lastSyncTime } = readLastCloudSync(userId);
  for (const { url, createdAt } of newestFirst) {
    const uploadTime = Date.parse(createdAt);
    const isDateValid = !Number.isNaN(uploadTime);
    const isAlreadyMerged = isDateValid && lastSyncTime !== undefined && uploadTime <= lastSyncTime;
    if (isAlreadyMerged || !mayContinue()) return;

    const cloud = await downloadMoments(url, userId);
    if (!mayContinue()) return;
    if (!cloud) continue;
    // Without a valid date, the backup may be older than the last sync. Moments that are missing in
    // the backup may then be newer than the backup, so do not treat them as deleted.
    if (isDateValid) mergeMomentsSinceLastSync(userId, cloud, uploadTime);
    else addCloudMoments(cloud);
    return;
  }
}
