import { getFailureReason, sensorTrack } from '@/core/analytics';
import { getServerError, showErrorToast } from '@/core/api';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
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

/** Shows the user why a refresh has failed, and reports unexpected failures to analytics. */
export function showCommunityRefreshFailure(
  tracking: CommunityTracking,
  trigger: RefreshTrigger,
  error: unknown,
): void {
  if (isInsufficientBalanceError(error)) {
    showInsufficientBalance();
    return;
  }
  // HTTP 409 means that the AI is already writing posts or comments. The screen shows this, so
  // ignore the error.
  if (getServerError(error).status === HTTP_CONFLICT) return;
  reportCommunityRefreshFailure(tracking, trigger, error);
  showErrorToast(error, i18n.t('社群更新失败，请稍后再试'));
}
