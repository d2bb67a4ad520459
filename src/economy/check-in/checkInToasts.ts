import { API_ERROR_TOAST, getAlreadyShownErrorText, showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';

export const showAlreadyCheckedInToast = (): void =>
  void toast.success(i18n.t('今天已签到～'), { id: 'checkin-toast' });

/**
 * Shows that the user has already checked in today. `refusal` is the server's error about a second
 * check-in.
 */
export function showNoRewardToast(refusal?: unknown): void {
  // If the error contains a text from the server, the API client has already shown that text.
  if (!getAlreadyShownErrorText(refusal)) showAlreadyCheckedInToast();
}

export const showCheckInFailure = (error: unknown): void =>
  showErrorToast(error, i18n.t('签到失败，请稍后重试'));

/**
 * New users receive twice the announced reward, which the toast shows as "60×2" instead of "120".
 * Pass `announcedPoints` only for new users.
 */
export function showRewardToast(rewardPoints = 0, announcedPoints?: number): void {
  const text =
    announcedPoints === undefined
      ? i18n.t('签到成功！获得 {{count}} Pirra', { count: rewardPoints })
      : i18n.t('签到成功！获得 {{count}}×2 Pirra', { count: announcedPoints });
  // If only the response was lost, the API client may have shown an error toast. Use the same id to
  // replace that toast.
  toast.success(text, API_ERROR_TOAST);
}
