import { useEffect, useEffectEvent, useRef } from 'react';
import { sensorTrack } from '@/core/analytics';
import { getSessionSignal } from '@/core/events';
import type { CommunityPost } from '../api';
import { communityPostContent } from './communityPostContent';
import { showCommunityRefreshFailure, type RefreshTrigger } from './refreshFailure';
import type { CommunityTracking } from './useCommunityTracking';

/** Posts that the AI is writing. There is no timeout, because the AI may need a long time. */
interface ExpectedPosts {
  roleId: string | null;
  trigger: RefreshTrigger;
  oldPostIds: ReadonlySet<string>;
}

/**
 * Returns the posts that the AI has added to the list. Lists begin with the newest post, so unknown
 * posts below an old one are not new: the user has loaded them by scrolling.
 */
function findNewPosts(posts: CommunityPost[], oldPostIds: ReadonlySet<string>): CommunityPost[] {
  const firstOldIndex = posts.findIndex(({ id }) => oldPostIds.has(id));
  const newestPosts = firstOldIndex < 0 ? posts : posts.slice(0, firstOldIndex);
  return newestPosts.filter(({ author }) => author.kind !== 'user');
}

interface PostsToRefresh {
  roleId: string | null;
  posts: CommunityPost[];
  /** Asks the AI to write new posts. Rejects if the AI cannot start. */
  refreshCommunity: () => Promise<void>;
  tracking: CommunityTracking;
}

/** Lets the AI write new posts, and reports these posts to analytics when they appear in `posts`. */
export function useRefreshPosts({ roleId, posts, refreshCommunity, tracking }: PostsToRefresh) {
  const expectedPosts = useRef<ExpectedPosts | null>(null);

  const reportNewPosts = useEffectEvent(() => {
    const expected = expectedPosts.current;
    if (!expected || expected.roleId !== roleId) return;
    const newPosts = findNewPosts(posts, expected.oldPostIds);
    for (const post of newPosts) {
      sensorTrack.track('post_refresh_success', {
        ...tracking,
        content_info: { ...communityPostContent(post), source: expected.trigger },
      });
    }
    // The app loads posts only after the AI has written all of them, so no more will follow.
    if (newPosts.length > 0) expectedPosts.current = null;
  });
  useEffect(() => reportNewPosts(), [roleId, posts]);

  function reportNextPosts(trigger: RefreshTrigger): void {
    expectedPosts.current = { roleId, trigger, oldPostIds: new Set(posts.map(({ id }) => id)) };
  }

  return {
    /**
     * Requests new posts. If the AI cannot start, shows the reason, and reports unexpected errors
     * to analytics. Never rejects.
     */
    async refreshPosts(trigger: RefreshTrigger): Promise<void> {
      const signal = getSessionSignal();
      try {
        await refreshCommunity();
        reportNextPosts(trigger);
      } catch (error) {
        if (!signal.aborted) showCommunityRefreshFailure(tracking, trigger, error);
      }
    },
    /** Call this when the AI begins to write posts that `refreshPosts` has not requested. */
    reportNextPosts,
  };
}
