import { useEffect } from 'react';
import { communityJobsAtom, watchCommunityJob, useAtomValue } from '@/core/state';
import type { CommunityInfo, CommunityOwnerIds } from '../api';
import { getRunningContentGenerations } from './runningGenerations';

/**
 * Waits for posts that the server is already generating, because the user has requested them on
 * another device or before a restart. Otherwise, the screen would not notice when the posts are
 * ready.
 */
export function useReloadPostsWhenGenerated(owner: CommunityOwnerIds, info?: CommunityInfo): void {
  const jobs = useAtomValue(communityJobsAtom);
  const isRunning = info?.status === 'GENERATING';
  useEffect(() => {
    const isWatched = getRunningContentGenerations(owner).length > 0;
    if (isRunning && !isWatched) watchCommunityJob({ ...owner, target: 'feed' });
  }, [isRunning, jobs, owner]);
}
