import { getUserId } from '@/core/profile';
import { getUploadedFiles, type BackupFile } from '@/core/uploads';
import { downloadBackup, readBackupMoments, UnusableBackupError } from './cloudFiles';
import { readLastCloudSync } from './cloudSyncRecord';
import { mergeCloudBackup, type CloudBackup } from './mergeCloudBackup';

/** Resolves to undefined if the backup has no moments, or if it is corrupt or deleted. */
async function downloadMoments(
  { url, createdAt }: BackupFile,
  userId: string,
): Promise<CloudBackup | undefined> {
  try {
    const backup = await readBackupMoments(await downloadBackup(url), userId);
    return backup && { ...backup, uploadTime: Date.parse(createdAt) };
  } catch (error) {
    if (error instanceof UnusableBackupError) return undefined;
    throw error;
  }
}

/**
 * Merges the newest usable cloud backup into the moments (posts in the feed) on this device.
 * Rejects if the server or a download fails. If the account has changed or `stillValid` returns
 * false, changes nothing and resolves.
 */
export async function mergeNewestCloudBackup(stillValid = () => true): Promise<void> {
  const userId = getUserId();
  if (!userId) return;
  const mayContinue = () => stillValid() && getUserId() === userId;
  const { files: newestFirst } = await getUploadedFiles();
  const { time: lastSyncTime = -Infinity } = readLastCloudSync(userId);
  for (const file of newestFirst) {
    const isAlreadyMerged = Date.parse(file.createdAt) <= lastSyncTime;
    if (isAlreadyMerged || !mayContinue()) return;
    const backup = await downloadMoments(file, userId);
    if (!mayContinue()) return;
    if (backup) {
      mergeCloudBackup(userId, backup);
      return;
    }
  }
}
