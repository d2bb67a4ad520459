import { AppState } from 'react-native';
import { isRejectedByServer } from '@/core/api';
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
 * Checks the jobs at regular intervals, and each time that the app returns to the foreground.
 * Returns a function that stops the checks. To watch another list of jobs, stop the checks and call
 * `watchPostAndCommentGenerationJobs` again.
 */
export function watchPostAndCommentGenerationJobs(jobs: CommunityJob[]): () => void {
  if (jobs.length === 0) return () => undefined;
  const session = getSessionSignal();
  // Aborted when the caller stops watching the jobs, so that a stale response cannot overwrite
  // newer data.
  const watch = createChildAbortController(session);
  let isPolling = false;

  /** Checks one job. Never rejects, because the next poll tries again after an error. */
  async function pollJob(job: CommunityJob): Promise<void> {
    try {
      await finishPostOrCommentGenerationIfDone(job, watch.signal);
    } catch (error) {
      // Remove the job only if its role or post has been deleted. After any other error, keep the
      // job, so that the next poll checks it again.
      if (session.aborted || !isRejectedByServer(error, HTTP_STATUSES_THAT_END_WATCHING)) return;
      removePostOrCommentGenerationJob(job);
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
