import { AppState } from 'react-native';
import { isRejectedByServer } from '@/core/api';
import { createChildController, getSessionSignal } from '@/core/events';
import { clearCommunityJob } from '@/core/state';
import type { CommunityJob } from '@/model';
import { checkJob } from './checkJob';

const POLL_INTERVAL_MS = 2000;

/** The HTTP statuses that mean that the role or the post of a job has been deleted. */
const DELETED_STATUSES = [403, 404, 410];

/**
 * Checks the jobs regularly, and each time that the app returns to the foreground. Returns a
 * function that stops the checks. If the list of jobs changes, stop and call this again.
 */
export function watchJobs(jobs: CommunityJob[]): () => void {
  if (jobs.length === 0) return () => undefined;
  const session = getSessionSignal();
  // Aborted when the checks stop, so that a late response cannot overwrite newer data.
  const watch = createChildController(session);
  let isPolling = false;

  /** Never rejects. */
  async function pollJob(job: CommunityJob): Promise<void> {
    try {
      await checkJob(job, watch.signal);
    } catch (error) {
      // After all other errors, the next poll tries again.
      if (session.aborted || !isRejectedByServer(error, DELETED_STATUSES)) return;
      const { profileId, roleId, botId, target, startedAt } = job;
      clearCommunityJob(profileId, roleId, botId, target, startedAt);
    }
  }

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
