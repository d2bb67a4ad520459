import { logger } from '@/core/diagnostics';
import { getUserId } from '@/core/profile';
import { uploadJson } from '@/core/uploads';
import { exportAllData, getFilePath, restoreLocalMomentsBackup } from '@/session';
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

/**
 * Brings the account's moments back: those that waited on the device, then those of the cloud if
 * they are newer. Answers whether the cloud lacks what the device had.
 */
export async function restoreMoments(
  accountId: string,
  { isNew }: { isNew: boolean },
): Promise<boolean> {
  try {
    const local = restoreFromDevice(accountId);
    // A new account has nothing in the cloud.
    if (isNew && !local) return false;
    const isFromCloud = await restoreFromCloud(accountId, false, local ? local.savedAt : undefined);
    return !!local && !isFromCloud;
  } catch (error) {
    logger.error('恢复动态失败:', error);
    // Going on without them would overwrite the backup with an empty one at the next sign-out.
    throw new ReadableError('恢复失败');
  }
}

export async function backUpMoments(isCurrent: () => boolean): Promise<void> {
  try {
    const name = await exportAllData();
    if (isCurrent()) await uploadJson(getFilePath(name), isCurrent);
  } catch (error) {
    logger.error('本地动态恢复后备份失败:', error);
  }
}
