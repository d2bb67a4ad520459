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

/** Never rejects. After an error, the next poll tries again. */
async function checkJob(job: CommunityJob, signal: AbortSignal): Promise<void> {
  try {
    await finishPostOrCommentGenerationIfDone(job, signal);
  } catch (error) {
    if (signal.aborted) return;
    if (isRejectedByServer(error, HTTP_STATUSES_THAT_END_WATCHING)) {
      removePostOrCommentGenerationJob(job);
      return;
    }
    if (!isNetworkError(error)) logger.warning('[community] Failed to check a job:', error);
  }
}

/**
 * Polls the server until the job has ended, and then removes the job from `communityJobsAtom`.
 * Returns a function that stops the polls.
 */
export function watchPostOrCommentGeneration(job: CommunityJob): () => void {
  // Aborted when the caller stops watching the job, so that a stale response cannot overwrite newer
  // data.
  const watch = createChildAbortController(getSessionSignal());
  let isPolling = false;

  async function poll(): Promise<void> {
    if (isPolling || AppState.currentState !== 'active') return;
    isPolling = true;
    try {
      await checkJob(job, watch.signal);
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
