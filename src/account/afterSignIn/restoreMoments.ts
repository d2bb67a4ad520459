import { logger } from '@/core/diagnostics';
import { AbortedError } from '@/core/events';
import { getUserId } from '@/core/profile';
import {
  hasMomentsToUpload,
  restoreLocalMomentsBackup,
  takeInCloudChanges,
  withIdleTimeout,
  uploadMoments,
  UselessBackup,
} from '@/session';
import { ReadableError } from '../auth/failures';
import { restoreFromCloud } from './cloudBackup';

/** A copy that cannot be read any more counts as none, so that the one in the cloud can come. */
function restoreFromDevice(accountId: string): ReturnType<typeof restoreLocalMomentsBackup> {
  try {
    return restoreLocalMomentsBackup(accountId);
  } catch (error) {
    if (accountId !== getUserId()) throw error;
    logger.error('本地动态备份已损坏:', error);
    return false;
  }
}

/** Backups of which none can be used must not lock the account out for ever. */
function goOnWithout(error: unknown): false {
  if (!(error instanceof UselessBackup)) throw error;
  logger.error('云端备份无法使用:', error);
  return false;
}

/** The moments of the device suffice for now: the next upload looks for those of others again. */
async function joinCloud(accountId: string): Promise<void> {
  try {
    await withIdleTimeout(() => takeInCloudChanges(() => accountId === getUserId()));
  } catch (error) {
    logger.error('云端动态暂时无法合并:', error);
  }
}

/**
 * Brings the account's moments back: those that waited on the device, together with what other
 * devices have put into the cloud. Answers whether the cloud lacks any.
 */
export async function restoreMoments(
  accountId: string,
  { isNew }: { isNew: boolean },
): Promise<boolean> {
  try {
    const local = restoreFromDevice(accountId);
    // A new account has nothing in the cloud.
    if (isNew && !local) return false;
    if (local) await joinCloud(accountId);
    else await restoreFromCloud(accountId).catch(goOnWithout);
    return !!local && hasMomentsToUpload();
  } catch (error) {
    if (error instanceof AbortedError) throw error;
    logger.error('恢复动态失败:', error);
    // Going on without them would overwrite the backup with an empty one at the next sign-out.
    throw new ReadableError('恢复失败');
  }
}

export async function backUpMoments(isSameAccount: () => boolean): Promise<void> {
  try {
    if (isSameAccount() && hasMomentsToUpload()) await uploadMoments(isSameAccount);
  } catch (error) {
    logger.error('本地动态恢复后备份失败:', error);
  }
}
