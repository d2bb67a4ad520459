import { apiClient } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { atomStore } from '@/core/state';
import { toast } from '@/platform/toast';
import { hasAnyUnsentMemories, sendMemoriesBeforeSignOut } from '@/roles';
import { hasMomentChangesToUpload, uploadMoments } from '../backup/uploadMoments';
import { runWithServerIdleTimeout } from '../runWithServerIdleTimeout';
import { signOutStepAtom } from './signOutStepAtom';

const BACKUP_TOAST = { id: 'backup' };

type Upload = (mayContinue: () => boolean) => Promise<unknown>;

/** Resolves to false if the upload fails or the server does not respond. */
async function tryUpload(upload: Upload, isStillSigningOut: () => boolean): Promise<boolean> {
  try {
    await runWithServerIdleTimeout((timeout) =>
      upload(() => !timeout.aborted && isStillSigningOut()),
    );
    return true;
  } catch (error) {
    logger.error('退出登录前备份失败:', error);
    return false;
  }
}

async function backUp(isStillSigningOut: () => boolean): Promise<void> {
  const hasNewMoments = hasMomentChangesToUpload();
  const hasNewData = hasNewMoments || hasAnyUnsentMemories();
  if (!hasNewData || !isStillSigningOut()) return;

  atomStore.set(signOutStepAtom, 'backingUp');
  const refreshTokensAndUploadMoments: Upload = async (mayContinue) => {
    // Refresh the tokens, so that they do not expire during the backup. `updateToken` never rejects:
    // if the refresh fails, try the upload with the old tokens, which may still be valid.
    await apiClient.updateToken();
    if (hasNewMoments && mayContinue()) await uploadMoments(mayContinue);
  };
  const hasSucceeded = await tryUpload(refreshTokensAndUploadMoments, isStillSigningOut);
  // After a failure, skip the memories, so that the sign-out does not take too long.
  if (hasSucceeded && isStillSigningOut()) {
    await tryUpload(sendMemoriesBeforeSignOut, isStillSigningOut);
  }
  // Users know only the backup of moments, so show no result for the memories.
  if (!hasNewMoments || !isStillSigningOut()) return;
  if (hasSucceeded) toast.success(i18n.t('备份成功'), BACKUP_TOAST);
  else toast.error(i18n.t('备份失败'), BACKUP_TOAST);
}

/**
 * Uploads the moments (posts) and memories that only this device has. What cannot be uploaded stays
 * on the device until the user signs in again, so a failure must not prevent the sign-out: this
 * function never rejects.
 */
export async function backUpBeforeSignOut(isStillSigningOut: () => boolean): Promise<void> {
  try {
    await backUp(isStillSigningOut);
  } catch (error) {
    logger.error('退出登录前检查备份失败:', error);
  }
}
