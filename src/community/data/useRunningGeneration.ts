import { useEffect } from 'react';
import { communityJobsAtom, watchCommunityJob, useAtomValue } from '@/core/state';
import type { CommunityInfo, CommunityOwner } from '../api';
import { isBusy } from './orders';

/**
 * A generation may run that this device does not watch: it was asked for before a restart, or on
 * another device. Without a job its end would never be seen.
 */
export function useRunningGeneration(owner: CommunityOwner, info?: CommunityInfo): void {
  const jobs = useAtomValue(communityJobsAtom);
  const isRunning = info?.status === 'GENERATING';
  useEffect(() => {
    if (isRunning && !isBusy(owner)) watchCommunityJob({ ...owner, target: 'feed' });
  }, [isRunning, jobs, owner]);
}
