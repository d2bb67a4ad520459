import { useEffect, useEffectEvent, useRef } from 'react';
import { sensorTrack } from '@/core/analytics';
import type { CommunityPost } from '../api';
import type { RefreshTrigger } from '../data';
import { communityPostContent } from './communityPostContent';
import type { CommunityTracking } from './useCommunityTracking';

/**
 * A refresh whose posts have not appeared yet. There is no timeout: if the refresh creates no
 * posts, the next new posts of the role are reported as its result.
 */
interface PendingRefresh {
  roleId: string | null;
  source: RefreshTrigger;
  /** The ids of the posts that existed before the refresh. */
  oldPostIds: ReadonlySet<string>;
}

/**
 * Reports to analytics which posts a refresh has added to the list. Call `start` before the
 * refresh. If the refresh fails, call the function that `start` has returned. Reports all posts
 * that appear after `start`, even if they were already being generated before.
 */
export function useRefreshReport(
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
        content_info: { ...communityPostContent(post), source: refresh.source },
      });
    }
    if (newPosts.length > 0) pendingRefresh.current = null;
  });
  useEffect(() => reportNewPosts(), [roleId, posts]);

  return {
    /** Whether new posts were requested for the shown role, but have not appeared yet. */
    isPending: () => pendingRefresh.current?.roleId === roleId,
    /**
     * Starts to wait for new posts, and stops waiting for the posts of an earlier refresh. Returns
     * a function that stops waiting. That function does nothing if another refresh has started in
     * the meantime.
     */
    start(source: RefreshTrigger): () => void {
      const refresh = { roleId, source, oldPostIds: new Set(posts.map(({ id }) => id)) };
      pendingRefresh.current = refresh;
      return () => {
        if (pendingRefresh.current === refresh) pendingRefresh.current = null;
      };
    },
  };
}
