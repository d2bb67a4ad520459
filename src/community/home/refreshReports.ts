import { describeFailure, sensorTrack } from '@/core/analytics';
import { readFailure } from '@/core/api';
import { isInsufficientBalanceError } from '@/core/balance';
import type { CommunityPost } from '../api';
import type { RefreshSource } from '../data';
import { communityPostContent } from './communityPostContent';
import type { CommunityTracking } from './useCommunityTracking';

const CONFLICT = 409;

/** The user knows of an empty wallet already, and sees the generation that was in the way. */
export const isWorthTelling = (failure: unknown): boolean =>
  !isInsufficientBalanceError(failure) && readFailure(failure).status !== CONFLICT;

export const reportRefreshFailure = (
  tracking: CommunityTracking,
  source: RefreshSource,
  failure: unknown,
) =>
  sensorTrack.track('post_refresh_failed', {
    ...tracking,
    content_info: { source, content: describeFailure(failure) },
  });

/** Reports each post that was not there before the refresh. Answers whether there were any. */
export function reportNewPosts(
  tracking: CommunityTracking,
  source: RefreshSource,
  known: ReadonlySet<string>,
  posts: CommunityPost[],
): boolean {
  const fresh = posts.filter(({ id, author }) => !known.has(id) && author.kind !== 'user');
  for (const post of fresh) {
    sensorTrack.track('post_refresh_success', {
      ...tracking,
      content_info: { ...communityPostContent(post), source },
    });
  }
  return fresh.length > 0;
}
