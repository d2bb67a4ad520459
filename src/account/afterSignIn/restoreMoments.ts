import { logger } from '@/core/diagnostics';
import { AbortedError } from '@/core/events';
import {
  hasMomentChangesToUpload,
  restoreLocalMomentsBackup,
  mergeNewestCloudBackup,
  runWithServerIdleTimeout,
  uploadMoments,
  UnusableBackupError,
} from '@/session';
import { UserFacingError } from '../auth/failures';
import { restoreFromCloud } from './cloudBackup';

/** Throws an `AbortedError` again, because it means that another user has signed in. */
function rethrowIfAborted(error: unknown): void {
  if (error instanceof AbortedError) throw error;
}

/**
 * Restores the moments (posts in the feed) that this device kept when the account signed out.
 * Returns false if the device has no moments of this account, or if they are corrupt.
 */
function restoreMomentsFromDevice(accountId: string): boolean {
  try {
    const backup = restoreLocalMomentsBackup(accountId);
    return !!backup;
  } catch (error) {
    rethrowIfAborted(error);
    logger.error('本地动态备份已损坏:', error);
    return false;
  }
}

/**
 * Merges the moments in the cloud into the moments on this device. A failure or a timeout does no
 * harm, because the next upload repeats the merge.
 */
async function mergeCloudMoments(): Promise<void> {
  try {
    await runWithServerIdleTimeout(() => mergeNewestCloudBackup());
  } catch (error) {
    rethrowIfAborted(error);
    logger.error('云端动态暂时无法合并:', error);
  }
}

/**
 * Replaces the moments on this device with the moments in the cloud. Rejects if the cloud backups
 * cannot be loaded now. If all backups are unusable, leaves the device without moments: a retry
 * would fail, too, and the next upload cannot overwrite a usable backup.
 */
async function replaceWithCloudMoments(accountId: string): Promise<void> {
  try {
    await restoreFromCloud(accountId);
  } catch (error) {
    if (!(error instanceof UnusableBackupError)) throw error;
    logger.error('云端备份无法使用:', error);
  }
}

/**
 * Restores the account's moments after a sign-in. `needsBackup` is whether this device has moments
 * that are not in the cloud. Rejects with a `UserFacingError` if the moments cannot be restored, and
 * with `AbortedError` if another user has signed in.
 */
export async function restoreMoments(
  accountId: string,
  { isNew }: { isNew: boolean },
): Promise<{ needsBackup: boolean }> {
  try {
    if (restoreMomentsFromDevice(accountId)) {
      await mergeCloudMoments();
      return { needsBackup: hasMomentChangesToUpload() };
    }
    // A new account has no moments in the cloud, so there is nothing to fetch.
    if (!isNew) await replaceWithCloudMoments(accountId);
    return { needsBackup: false };
  } catch (error) {
    rethrowIfAborted(error);
    logger.error('恢复动态失败:', error);
    // Do not continue without the moments. Otherwise, the next sign-out would upload an empty list
    // as the newest backup.
    throw new UserFacingError('恢复失败');
  }
}

/**
 * Uploads the restored moments if the cloud does not have them. Never rejects: after a failure, the
 * next sign-out tries again.
 */
export async function uploadMomentsMissingInCloud(isStillSignedIn: () => boolean): Promise<void> {
  try {
    if (isStillSignedIn() && hasMomentChangesToUpload()) await uploadMoments(isStillSignedIn);
  } catch (error) {
    logger.error('本地动态恢复后备份失败:', error);
  }
}
