import { useEffect, useEffectEvent, useRef } from 'react';
import { sensorTrack } from '@/core/analytics';
import type { CommunityPost } from '../api';
import { communityPostContent } from './communityPostContent';
import type { RefreshTrigger } from './refreshFailure';
import type { CommunityTracking } from './useCommunityTracking';

/** A refresh whose posts have not appeared yet. */
interface PendingRefresh {
  roleId: string | null;
  trigger: RefreshTrigger;
  /** The ids of the posts that existed before the refresh. */
  oldPostIds: ReadonlySet<string>;
}

/**
 * Reports to analytics which posts a refresh has added to the list. Call `waitForNewPosts` before
 * each refresh, and if the refresh fails, call the function that it has returned.
 *
 * There is no timeout, because the app does not know how long a generation takes. So if a refresh
 * adds no posts, the next new posts of the role are reported as its result.
 */
export function useNewPostsTracker(
  roleId: string | null,
  posts: CommunityPost[],
  tracking: CommunityTracking,
) {
  const pendingRefresh = useRef<PendingRefresh | null>(null);

  const reportNewPosts = useEffectEvent(() => {
    const refresh = pendingRefresh.current;
    if (!refresh || refresh.roleId !== roleId) return;
    const newPosts = posts.filter(
      ({ id, author }) => !refresh.oldPostIds.has(id) && author.kind !== 'user',
    );
    for (const post of newPosts) {
      sensorTrack.track('post_refresh_success', {
        ...tracking,
        content_info: { ...communityPostContent(post), source: refresh.trigger },
      });
    }
    if (newPosts.length > 0) pendingRefresh.current = null;
  });
  useEffect(() => reportNewPosts(), [roleId, posts]);

  return {
    /** Whether new posts of the shown role are still expected. */
    isWaiting: () => pendingRefresh.current?.roleId === roleId,
    /**
     * Starts to wait for posts that are not in the list of the current render. Call this before the
     * refresh, not after an `await`. Stops waiting for the posts of an earlier refresh.
     *
     * Returns a function that stops waiting. That function does nothing if another refresh has
     * started in the meantime.
     */
    waitForNewPosts(trigger: RefreshTrigger): () => void {
      const refresh = { roleId, trigger, oldPostIds: new Set(posts.map(({ id }) => id)) };
      pendingRefresh.current = refresh;
      return function stopWaiting() {
        if (pendingRefresh.current === refresh) pendingRefresh.current = null;
      };
    },
  };
}
