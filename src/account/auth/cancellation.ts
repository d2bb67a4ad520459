import { apiClient, getServerError, showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { toast } from '@/platform/toast';
import { pauseAndDrainContactMemorySync, resumeContactMemorySync } from '@/roles';
import { clearAllStorage, hasMomentsToUpload, startOver, uploadMoments } from '@/session';
import { abortCancelAccount, cancelAccount, type SignInReply } from './authApi';
import { API_ERROR_TOAST, UserFacingError } from './failures';

/** The backend's code for a sign-in to an account that is about to be deleted. */
const DELETION_PENDING_CODE = 1004;
const SECONDS_PER_DAY = 24 * 60 * 60;

/**
 * Returns the token that cancels the deletion of an account, from the error of a failed sign-in.
 * Returns undefined if the sign-in failed for another reason.
 */
function getCancelDeletionToken(error: unknown): string | undefined {
  const { code, extra } = getServerError(error);
  if (code !== DELETION_PENDING_CODE) return undefined;
  const token = extra?.abortCancellationToken;
  return typeof token === 'string' && token ? token : undefined;
}

/**
 * Whether a sign-in failed only because the account is scheduled for deletion.
 * `cancelDeletionAndSignIn` can still cancel the deletion.
 */
export const isDeletionPending = (error: unknown): boolean =>
  getCancelDeletionToken(error) !== undefined;

/**
 * Call this when a sign-in has failed. If the account is scheduled for deletion, cancels the
 * deletion and signs the user in. If not, rejects with the given error.
 */
export async function cancelDeletionAndSignIn(error: unknown): Promise<SignInReply> {
  const token = getCancelDeletionToken(error);
  if (!token) throw error;
  // Remove the toast with the server's error, because the user did nothing wrong: signing in
  // cancels the deletion.
  toast.dismiss(API_ERROR_TOAST.id);
  try {
    const reply = await abortCancelAccount(token);
    toast.success(i18n.t('已取消账号注销'));
    return reply;
  } catch (failure) {
    logger.error('取消账号注销失败:', failure);
    throw new UserFacingError('取消账号注销失败，请重试', { cause: failure });
  }
}

async function backUpMomentsBeforeDeletion(): Promise<void> {
  try {
    if (apiClient.getToken() && hasMomentsToUpload()) await uploadMoments();
  } catch {
    // Continue without a backup, because the user wants to delete the account anyway.
  }
}

/**
 * Schedules the deletion of the account on the server, and immediately deletes its data from this
 * device. If that fails, shows the reason and rejects.
 */
export async function deactivateAccount(days = 7): Promise<void> {
  try {
    await pauseAndDrainContactMemorySync('session-ending');
    await backUpMomentsBeforeDeletion();
    await cancelAccount(days * SECONDS_PER_DAY);
    await clearAllStorage({ force: true, preserveMoments: false });
  } catch (error) {
    resumeContactMemorySync('session-ending');
    logger.error('注销账号失败:', error);
    showErrorToast(error, i18n.t('注销失败，请稍后重试'));
    throw error;
  }
  queryClient.clear();
  // Remove "loading" toasts of requests that were cancelled with the session.
  toast.dismiss();
  // eslint-disable-next-line house/no-late-steps -- No screen can keep showing the deleted account.
  startOver('/setting/sign-in');
}
