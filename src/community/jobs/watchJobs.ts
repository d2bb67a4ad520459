import { AppState } from 'react-native';
import { isRefused } from '@/core/api';
import { createChildController, getSessionSignal, rejectIfAborted } from '@/core/events';
import { clearCommunityJob } from '@/core/state';
import type { CommunityJob } from '@/model';
import { followJob, type Wait } from './followJob';

const POLL_MS = 2000;

/** The role or the post is no longer there, so nobody waits for what was made for it. */
const GONE = [403, 404, 410];

/** Follows these jobs until the returned function is called; a changed list is followed anew. */
export function watchJobs(jobs: CommunityJob[]): () => void {
  if (jobs.length === 0) return () => undefined;
  const session = getSessionSignal();
  const watch = createChildController(session);
  let isPolling = false;

  // The next watch reads for itself, and must not find its news overwritten by older ones.
  const wait: Wait = (reading) => rejectIfAborted(watch.signal, reading);

  async function follow(job: CommunityJob): Promise<void> {
    try {
      await followJob(job, wait);
    } catch (failure) {
      // Everything else is tried again by the next poll.
      if (session.aborted || !isRefused(failure, GONE)) return;
      const { profileId, roleId, botId, target, startedAt } = job;
      clearCommunityJob(profileId, roleId, botId, target, startedAt);
    }
  }

  async function poll(): Promise<void> {
    if (isPolling || AppState.currentState !== 'active') return;
    isPolling = true;
    await Promise.all(jobs.map(follow));
    isPolling = false;
  }

  void poll();
  const timer = setInterval(() => void poll(), POLL_MS);
  const foreground = AppState.addEventListener('change', (state) => {
    if (state === 'active') void poll();
  });
  return () => {
    watch.abort();
    clearInterval(timer);
    foreground.remove();
  };
}
