import { useEffect } from 'react';
import { communityJobsAtom, useAtomValue } from '@/core/state';
import { watchJobs } from './watchJobs';

/** Watches all running jobs until they end, whichever screen is open. */
export function CommunityJobWatcher() {
  const jobs = useAtomValue(communityJobsAtom);
  useEffect(() => watchJobs(jobs), [jobs]);
  return null;
}
