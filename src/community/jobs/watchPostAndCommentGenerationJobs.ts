import { AppState } from 'react-native';
import { isNetworkError, isRejectedByServer } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { createChildAbortController, getSessionSignal } from '@/core/events';
import type { CommunityJob } from '@/model';
import {
  finishPostOrCommentGenerationIfDone,
  removePostOrCommentGenerationJob,
} from './finishPostOrCommentGenerationIfDone';

const POLL_INTERVAL_MS = 2000;

/**
 * If the server responds with one of these HTTP statuses, the app stops watching the job: the role
 * or post was deleted, or the user may no longer access the community.
 */
const HTTP_STATUSES_THAT_END_WATCHING = [403, 404, 410];

/**
 * Returns a function that stops the checks. When `communityJobsAtom` changes, the caller must stop
 * the checks and watch the new list.
 */
export function watchPostAndCommentGenerationJobs(jobs: CommunityJob[]): () => void {
  if (jobs.length === 0) return () => undefined;
  // Aborted when the caller stops watching the jobs, so that a stale response cannot overwrite
  // newer data.
  const watch = createChildAbortController(getSessionSignal());
  let isPolling = false;

  /** Checks one job. Never rejects, because the next poll tries again after an error. */
  async function pollJob(job: CommunityJob): Promise<void> {
    try {
      await finishPostOrCommentGenerationIfDone(job, watch.signal);
    } catch (error) {
      if (watch.signal.aborted) return;
      if (isRejectedByServer(error, HTTP_STATUSES_THAT_END_WATCHING)) {
        removePostOrCommentGenerationJob(job);
        return;
      }
      if (!isNetworkError(error)) logger.warning('[community] Failed to check a job:', error);
    }
  }

  /**
   * Checks all jobs. Does nothing while the previous check is still running, so a request without a
   * response delays all jobs until the request times out.
   */
  async function poll(): Promise<void> {
    if (isPolling || AppState.currentState !== 'active') return;
    isPolling = true;
    try {
      await Promise.all(jobs.map(pollJob));
    } finally {
      isPolling = false;
    }
  }

  void poll();
  const timer = setInterval(() => void poll(), POLL_INTERVAL_MS);
  const appStateListener = AppState.addEventListener('change', (state) => {
    if (state === 'active') void poll();
  });
  return () => {
    watch.abort();
    clearInterval(timer);
    appStateListener.remove();
  };
}
