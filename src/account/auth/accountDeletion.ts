import { checkIsLoggedIn, showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { AbortedError, getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { toast } from '@/platform/toast';
import { pauseAndDrainContactMemorySync, resumeContactMemorySync } from '@/roles';
import {
  clearAllStorage,
  clearSessionAndShowSignIn,
  hasMomentChangesToUpload,
  openScreenAndCloseOthers,
  uploadMoments,
} from '@/session';
import { cancelAccount } from './authApi';

const SECONDS_PER_DAY = 24 * 60 * 60;

/**
 * Uploads the newest moments (posts) for users who return before the account is deleted. Never
 * rejects: the user has agreed to lose all data, so a failed backup must not prevent the deletion.
 */
async function tryBackingUpMoments(): Promise<void> {
  try {
    if (checkIsLoggedIn() && hasMomentChangesToUpload()) await uploadMoments();
  } catch (error) {
    logger.error('注销前备份失败:', error);
  }
}

/**
 * Schedules the deletion of the account on the server. If the request fails, shows the reason and
 * rejects. If it succeeds, the upload of memories stays paused until the next sign-in.
 *
 * If only the response is lost, the app signs the user out at its next request, because the server
 * has ended all sessions of the account.
 */
async function scheduleDeletion(days: number): Promise<void> {
  const signal = getSessionSignal();
  try {
    await pauseAndDrainContactMemorySync('session-ending');
    await rejectIfAborted(signal, tryBackingUpMoments());
    await cancelAccount(days * SECONDS_PER_DAY);
  } catch (error) {
    resumeContactMemorySync('session-ending');
    logger.error('注销账号失败:', error);
    showErrorToast(error, i18n.t('注销失败，请稍后重试'));
    throw error;
  }
}

/**
 * Schedules the deletion of the account on the server, and immediately deletes its data from this
 * device. If the server cannot schedule the deletion, shows the reason and rejects.
 */
export async function deactivateAccount(days = 7): Promise<void> {
  await scheduleDeletion(days);
  // The server has accepted the deletion of the account. So do not show the user an error if the
  // data on this device cannot be deleted.
  try {
    // Also delete what `clearSessionAndShowSignIn` would keep for the user's next sign-in.
    await clearAllStorage({ force: true, preserveMoments: false });
  } catch (error) {
    // `AbortedError` means that this session has already ended, for example because another user
    // has signed in. Do not change the new session.
    if (error instanceof AbortedError) return;
    logger.error('注销后清理本地数据失败:', error);
    // Try again to delete the data, and sign the user out even if this fails. Data that remains on
    // the device is safe, because other accounts cannot open it.
    await clearSessionAndShowSignIn();
    return;
  }
  queryClient.clear();
  // Remove "loading" toasts of requests that were cancelled with the session.
  toast.dismiss();
  // eslint-disable-next-line house/no-late-steps -- All screens still show the deleted account.
  openScreenAndCloseOthers('/setting/sign-in');
}
