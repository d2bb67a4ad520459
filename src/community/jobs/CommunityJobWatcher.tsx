import { useEffect } from 'react';
import { communityJobsAtom, useAtomValue } from '@/core/state';
import { watchPostAndCommentGenerationJobs } from './watchPostAndCommentGenerationJobs';

/** Watches all running generation jobs until they end, no matter which screen is open. */
export function CommunityJobWatcher() {
  const jobs = useAtomValue(communityJobsAtom);
  useEffect(() => watchPostAndCommentGenerationJobs(jobs), [jobs]);
  return null;
}
