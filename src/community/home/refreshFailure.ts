import { getFailureReason, sensorTrack } from '@/core/analytics';
import { getServerError, showErrorToast } from '@/core/api';
import { isInsufficientBalanceError } from '@/core/balance';
import { i18n } from '@/core/i18n';
import type { RefreshTrigger } from '../data';
import type { CommunityTracking } from './useCommunityTracking';

const HTTP_CONFLICT = 409;

export const reportRefreshFailure = (
  tracking: CommunityTracking,
  source: RefreshTrigger,
  error: unknown,
) =>
  sensorTrack.track('post_refresh_failed', {
    ...tracking,
    content_info: { source, content: getFailureReason(error) },
  });

/**
 * Shows a toast after a failed refresh, and reports the failure to analytics. Does nothing in two
 * cases: a low balance has its own message, and after HTTP 409, the screen shows the generation
 * that is already running.
 */
export function showRefreshFailure(
  tracking: CommunityTracking,
  source: RefreshTrigger,
  error: unknown,
): void {
  const isConflict = getServerError(error).status === HTTP_CONFLICT;
  if (isConflict || isInsufficientBalanceError(error)) return;
  reportRefreshFailure(tracking, source, error);
  showErrorToast(error, i18n.t('社群更新失败，请稍后再试'));
}
