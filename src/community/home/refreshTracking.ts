import { getFailureReason, sensorTrack } from '@/core/analytics';
import { getServerError } from '@/core/api';
import { isInsufficientBalanceError } from '@/core/balance';
import type { CommunityPost } from '../api';
import type { RefreshSource } from '../data';
import { communityPostContent } from './communityPostContent';
import type { CommunityTracking } from './useCommunityTracking';

const HTTP_CONFLICT = 409;

/**
 * Whether to show an error toast after a failed refresh. A low balance has its own message. After
 * HTTP 409, the screen shows the generation that is already running instead.
 */
export const shouldShowRefreshError = (error: unknown): boolean =>
  !isInsufficientBalanceError(error) && getServerError(error).status !== HTTP_CONFLICT;

export const reportRefreshFailure = (
  tracking: CommunityTracking,
  source: RefreshSource,
  error: unknown,
) =>
  sensorTrack.track('post_refresh_failed', {
    ...tracking,
    content_info: { source, content: getFailureReason(error) },
  });

/**
 * Reports to analytics which posts a refresh has added. Returns whether there are any new posts.
 */
export function reportNewPosts(
  tracking: CommunityTracking,
  source: RefreshSource,
  oldPostIds: ReadonlySet<string>,
  posts: CommunityPost[],
): boolean {
  const newPosts = posts.filter(({ id, author }) => !oldPostIds.has(id) && author.kind !== 'user');
  for (const post of newPosts) {
    sensorTrack.track('post_refresh_success', {
      ...tracking,
      content_info: { ...communityPostContent(post), source },
    });
  }
  return newPosts.length > 0;
}
