import { getServerError } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { hideToast, toast } from '@/platform/toast';
import { abortCancelAccount, type SignInDetailsWithTokens } from './authApi';
import { ACCOUNT_TOAST_OPTIONS, UserFacingError } from './failures';

/** The backend's code for a sign-in to an account that is about to be deleted. */
const DELETION_PENDING_ERROR_CODE = 1004;

/**
 * Reads the token that cancels an account's deletion from the error of a failed sign-in. Returns
 * undefined if the sign-in failed for another reason.
 */
export function getTokenToCancelAccountDeletion(error: unknown): string | undefined {
  const { code, extra } = getServerError(error);
  if (code !== DELETION_PENDING_ERROR_CODE) return undefined;
  const token = extra?.abortCancellationToken;
  return typeof token === 'string' && token ? token : undefined;
}

/**
 * Cancels the scheduled deletion of an account. The caller then continues the sign-in with the
 * returned tokens. `token` comes from `getTokenToCancelAccountDeletion`. Rejects with a
 * `UserFacingError`.
 */
export async function cancelAccountDeletionAndSignIn(
  token: string,
): Promise<SignInDetailsWithTokens> {
  // Hide the toast that says "Verifying…", or the error of an earlier attempt. Otherwise, the old
  // toast would appear next to the success message below.
  hideToast(ACCOUNT_TOAST_OPTIONS.id);
  try {
    const reply = await abortCancelAccount(token);
    toast.success(i18n.t('已取消账号注销'));
    return reply;
  } catch (failure) {
    logger.error('取消账号注销失败:', failure);
    // `showSignInError` translates this text.
    throw new UserFacingError('取消账号注销失败，请重试', { cause: failure });
  }
}
