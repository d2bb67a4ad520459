import { logger } from '@/core/diagnostics';
import { getUserId } from '@/core/profile';
import { hasMomentsToUpload, restoreLocalMomentsBackup, uploadMoments } from '@/session';
import { ReadableError } from '../auth/failures';
import { restoreFromCloud, UselessBackup } from './cloudBackup';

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

/**
 * Brings the account's moments back: those that waited on the device, then those of the cloud if
 * they are newer. Answers whether those of the device hold, which the cloud may lack.
 */
export async function restoreMoments(
  accountId: string,
  { isNew }: { isNew: boolean },
): Promise<boolean> {
  try {
    const local = restoreFromDevice(accountId);
    // A new account has nothing in the cloud.
    if (isNew && !local) return false;
    const savedAt = local ? local.savedAt : undefined;
    const isFromCloud = await restoreFromCloud(accountId, false, savedAt).catch(goOnWithout);
    return !!local && !isFromCloud;
  } catch (error) {
    logger.error('恢复动态失败:', error);
    // Going on without them would overwrite the backup with an empty one at the next sign-out.
    throw new ReadableError('恢复失败');
  }
}

export async function backUpMoments(isCurrent: () => boolean): Promise<void> {
  try {
    if (isCurrent() && hasMomentsToUpload()) await uploadMoments(isCurrent);
  } catch (error) {
    logger.error('本地动态恢复后备份失败:', error);
  }
}
