import { useEffect, useEffectEvent, useRef } from 'react';
import { sensorTrack } from '@/core/analytics';
import { getSessionSignal } from '@/core/events';
import type { CommunityPost } from '../api';
import { communityPostContent } from './communityPostContent';
import { showCommunityRefreshFailure, type RefreshTrigger } from './refreshFailure';
import type { CommunityTracking } from './useCommunityTracking';

/** A refresh whose posts have not appeared yet. */
interface PendingRefresh {
  roleId: string | null;
  trigger: RefreshTrigger;
  oldPostIds: ReadonlySet<string>;
}

/**
 * Returns the posts that a refresh has added. Lists begin with the newest post, so unknown posts
 * below an old one are not new: the user has loaded them by scrolling.
 */
function findNewPosts(posts: CommunityPost[], oldPostIds: ReadonlySet<string>): CommunityPost[] {
  const firstOldIndex = posts.findIndex(({ id }) => oldPostIds.has(id));
  const newestPosts = firstOldIndex < 0 ? posts : posts.slice(0, firstOldIndex);
  return newestPosts.filter(({ author }) => author.kind !== 'user');
}

/**
 * Returns functions to request new posts from the AI. Reports each new post to analytics when the
 * post appears in `posts`. There is no timeout, because the AI may need a long time to write posts.
 */
export function useRefreshPosts(
  roleId: string | null,
  posts: CommunityPost[],
  tracking: CommunityTracking,
) {
  const pendingRefresh = useRef<PendingRefresh | null>(null);

  const reportNewPosts = useEffectEvent(() => {
    const refresh = pendingRefresh.current;
    if (!refresh || refresh.roleId !== roleId) return;
    const newPosts = findNewPosts(posts, refresh.oldPostIds);
    for (const post of newPosts) {
      sensorTrack.track('post_refresh_success', {
        ...tracking,
        content_info: { ...communityPostContent(post), source: refresh.trigger },
      });
    }
    // The app loads posts only after the AI has written all of them, so no more will follow.
    if (newPosts.length > 0) pendingRefresh.current = null;
  });
  useEffect(() => reportNewPosts(), [roleId, posts]);

  const createRefresh = (trigger: RefreshTrigger): PendingRefresh => ({
    roleId,
    trigger,
    oldPostIds: new Set(posts.map(({ id }) => id)),
  });

  return {
    /**
     * Calls `requestPosts`, which must ask the AI to write posts. If this fails, shows a toast and
     * reports the failure. Never rejects.
     */
    async refreshPosts(
      trigger: 'manual' | 'auto',
      requestPosts: () => Promise<void>,
    ): Promise<void> {
      const signal = getSessionSignal();
      // The posts of an earlier refresh may still be missing, so continue to wait for them if this
      // refresh fails.
      const earlierRefresh = pendingRefresh.current;
      const refresh = createRefresh(trigger);
      pendingRefresh.current = refresh;
      try {
        await requestPosts();
      } catch (error) {
        if (pendingRefresh.current === refresh) pendingRefresh.current = earlierRefresh;
        if (!signal.aborted) showCommunityRefreshFailure(tracking, trigger, error);
      }
    },
    /**
     * Call this for a community without posts, so that its first posts are reported to analytics
     * when they appear. The app requests these posts automatically, without `refreshPosts`.
     */
    expectFirstPosts(): void {
      if (pendingRefresh.current?.roleId !== roleId)
        pendingRefresh.current = createRefresh('first');
    },
  };
}
