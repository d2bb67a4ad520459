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
  /** The ids of the posts before the refresh. All other posts are new. */
  oldPostIds: ReadonlySet<string>;
}

/**
 * Sends an analytics event for each post that a refresh has added. Call `waitForNewPosts` before
 * each refresh. If the refresh fails, call the function that `waitForNewPosts` has returned.
 *
 * There is no timeout, because the AI may need a long time to write posts.
 */
export function useNewPostsAnalytics(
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

  /**
   * Starts to wait for the new posts of a refresh. Call this before the refresh and before any
   * `await`. Otherwise, older posts could count as new.
   *
   * Returns a function that stops waiting for this refresh.
   */
  function waitForNewPosts(trigger: RefreshTrigger): () => void {
    const refresh = { roleId, trigger, oldPostIds: new Set(posts.map(({ id }) => id)) };
    pendingRefresh.current = refresh;
    return function stopWaiting() {
      if (pendingRefresh.current === refresh) pendingRefresh.current = null;
    };
  }

  return {
    waitForNewPosts,
    /**
     * Starts to wait for the first posts of the shown role. Does nothing if new posts of this role
     * are already expected.
     */
    waitForFirstPosts(): void {
      if (pendingRefresh.current?.roleId !== roleId) waitForNewPosts('first');
    },
    /** Call this if the first posts could not be generated. Other refreshes stay pending. */
    stopWaitingForFirstPosts(): void {
      if (pendingRefresh.current?.trigger === 'first') pendingRefresh.current = null;
    },
  };
}
