import { useEffect } from 'react';
import { communityJobsAtom, watchCommunityJob, useAtomValue } from '@/core/state';
import type { CommunityInfo, CommunityOwnerIds } from '../api';
import { isGenerationRunning } from './runningGenerations';

/**
 * Watches a generation of posts that was started on another device, or on this device before a
 * restart. The screen then shows when the generation has ended.
 */
export function useWatchPostGeneration(owner: CommunityOwnerIds, info?: CommunityInfo): void {
  const jobs = useAtomValue(communityJobsAtom);
  const isRunning = info?.status === 'GENERATING';
  useEffect(() => {
    if (isRunning && !isGenerationRunning(owner)) watchCommunityJob({ ...owner, target: 'feed' });
  }, [isRunning, jobs, owner]);
}
