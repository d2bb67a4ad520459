import { getFailureReason, sensorTrack } from '@/core/analytics';
import { getServerError, showErrorToast } from '@/core/api';
import { isInsufficientBalanceError } from '@/core/balance';
import { i18n } from '@/core/i18n';
import type { CommunityTracking } from './useCommunityTracking';

/**
 * What has triggered a refresh: the first visit, the user, or the opening of the community from a
 * chat. Analytics events contain these values.
 */
export type RefreshTrigger = 'first' | 'manual' | 'auto';

const HTTP_CONFLICT = 409;

export const reportCommunityRefreshFailure = (
  tracking: CommunityTracking,
  trigger: RefreshTrigger,
  error: unknown,
) =>
  sensorTrack.track('post_refresh_failed', {
    ...tracking,
    content_info: { source: trigger, content: getFailureReason(error) },
  });

/**
 * Shows a toast after a failed refresh, and reports the failure to analytics. Does nothing if the
 * user already sees the reason: the balance is too low, or posts are already being generated (HTTP
 * 409).
 */
export function showCommunityRefreshFailure(
  tracking: CommunityTracking,
  trigger: RefreshTrigger,
  error: unknown,
): void {
  const isConflict = getServerError(error).status === HTTP_CONFLICT;
  if (isConflict || isInsufficientBalanceError(error)) return;
  reportCommunityRefreshFailure(tracking, trigger, error);
  showErrorToast(error, i18n.t('社群更新失败，请稍后再试'));
}
