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
const DELETION_PENDING = 1004;
const SECONDS_PER_DAY = 24 * 60 * 60;

/** Reads the token that stops the deletion of an account from a failed sign-in. */
function readAbortToken(error: unknown): string | undefined {
  const { code, extra } = getServerError(error);
  if (code !== DELETION_PENDING) return undefined;
  const token = extra?.abortCancellationToken;
  return typeof token === 'string' && token ? token : undefined;
}

/**
 * Whether a sign-in failed only because the account is about to be deleted and can still be kept.
 */
export const isDeletionPending = (error: unknown): boolean => readAbortToken(error) !== undefined;

/**
 * Stops the deletion of an account whose owner signs in again, and signs them in. Rejects with the
 * given error if it has another cause.
 */
export async function keepAccount(error: unknown): Promise<SignInReply> {
  const token = readAbortToken(error);
  if (!token) throw error;
  // Remove the server's error message: signing in is what keeps the account.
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

async function backUpMoments(): Promise<void> {
  try {
    if (apiClient.getToken() && hasMomentsToUpload()) await uploadMoments();
  } catch {
    // The user still wants the account deleted.
  }
}

/**
 * Has the server delete the account after some days, and removes its data from this device at once.
 * If that fails, shows the user why and rejects.
 */
export async function deactivateAccount(days = 7): Promise<void> {
  try {
    await pauseAndDrainContactMemorySync('session-ending');
    await backUpMoments();
    await cancelAccount(days * SECONDS_PER_DAY);
    await clearAllStorage({ force: true, preserveMoments: false });
  } catch (error) {
    resumeContactMemorySync('session-ending');
    logger.error('注销账号失败:', error);
    showErrorToast(error, i18n.t('注销失败，请稍后重试'));
    throw error;
  }
  queryClient.clear();
  // Remove "loading" toasts of requests that ended with the session.
  toast.dismiss();
  // eslint-disable-next-line house/no-late-steps -- No screen can keep showing the deleted account.
  startOver('/setting/sign-in');
}
