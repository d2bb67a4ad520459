import { logger } from '@/core/diagnostics';
import { AbortedError } from '@/core/events';
import { getUserId } from '@/core/profile';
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

/*
 * Restores the account's moments (posts in the feed) after a sign-in. An `AbortedError` means that
 * another user has signed in, so all steps of `restoreMoments` pass it on instead of handling it.
 */

/**
 * Restores the moments that this device kept when the account signed out. Returns false if the
 * device has no moments of this account, or if they are corrupt. The caller then uses the cloud
 * backup.
 */
function restoreMomentsFromDevice(accountId: string): boolean {
  try {
    const backup = restoreLocalMomentsBackup(accountId);
    return !!backup;
  } catch (error) {
    if (error instanceof AbortedError) throw error;
    logger.error('本地动态备份已损坏:', error);
    return false;
  }
}

/**
 * Merges the moments in the cloud into the moments on this device. After a failure or a timeout,
 * the sign-in continues, because the next upload repeats the merge.
 */
async function mergeCloudMoments(accountId: string): Promise<void> {
  try {
    await runWithServerIdleTimeout(() => mergeNewestCloudBackup(() => accountId === getUserId()));
  } catch (error) {
    if (error instanceof AbortedError) throw error;
    logger.error('云端动态暂时无法合并:', error);
  }
}

/**
 * Replaces the moments on this device with the moments in the cloud. Rejects if the cloud backups
 * cannot be loaded now.
 */
async function replaceWithCloudMoments(accountId: string): Promise<void> {
  try {
    await restoreFromCloud(accountId);
  } catch (error) {
    // If no cloud backup is usable, complete the sign-in without moments. A retry would fail, too.
    // The next upload does no harm, because there is no usable backup that it could replace.
    if (!(error instanceof UnusableBackupError)) throw error;
    logger.error('云端备份无法使用:', error);
  }
}

/**
 * Restores the account's moments after a sign-in. `needsBackup` is whether this device has moments
 * that are not in the cloud. Rejects with a `UserFacingError` if the moments cannot be restored.
 */
export async function restoreMoments(
  accountId: string,
  { isNew }: { isNew: boolean },
): Promise<{ needsBackup: boolean }> {
  try {
    const isRestoredFromDevice = restoreMomentsFromDevice(accountId);
    if (isRestoredFromDevice) {
      await mergeCloudMoments(accountId);
      return { needsBackup: hasMomentChangesToUpload() };
    }
    // A new account has no moments in the cloud, so there is nothing to fetch.
    if (!isNew) await replaceWithCloudMoments(accountId);
    return { needsBackup: false };
  } catch (error) {
    if (error instanceof AbortedError) throw error;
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
export async function uploadMomentsMissingInCloud(isSameAccount: () => boolean): Promise<void> {
  try {
    if (isSameAccount() && hasMomentChangesToUpload()) await uploadMoments(isSameAccount);
  } catch (error) {
    logger.error('本地动态恢复后备份失败:', error);
  }
}
