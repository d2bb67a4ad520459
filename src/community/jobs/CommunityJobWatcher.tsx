import { useEffect } from 'react';
import { communityJobsAtom, useAtomValue } from '@/core/state';
import type { CommunityJob } from '@/model';
import { watchPostOrCommentGeneration } from './watchPostOrCommentGeneration';

function SingleJobWatcher({ job }: { job: CommunityJob }) {
  useEffect(() => watchPostOrCommentGeneration(job), [job]);
  return null;
}

/** Watches all running generation jobs until they end, no matter which screen is open. */
export function CommunityJobWatcher() {
  const jobs = useAtomValue(communityJobsAtom);
  // This key is unique, because each role has at most one job of each kind.
  return jobs.map((job) => <SingleJobWatcher key={`${job.roleId} ${job.target}`} job={job} />);
}
