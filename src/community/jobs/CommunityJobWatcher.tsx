import { useEffect } from 'react';
import { communityJobsAtom, useAtomValue } from '@/core/state';
import { watchJobs } from './watchJobs';

/** Sees every generation to its end, whichever screen is open by then. */
export function CommunityJobWatcher() {
  const jobs = useAtomValue(communityJobsAtom);
  useEffect(() => watchJobs(jobs), [jobs]);
  return null;
}
