import { useEffect } from 'react';
import { AppState } from 'react-native';
import { logger } from '@/core/diagnostics';
import { EVENTS, listenToEvent } from '@/core/events';
import { hasFirstCidFetchEnded } from '@/core/state';
import { convertAllContacts } from './convertContacts';
import { createRetryTimer } from './createRetryTimer';
import {
  isContactMemorySyncPaused,
  pauseContactMemorySync,
  subscribeToContactMemorySyncResume,
} from './memorySyncPause';
import { syncAllContactMemories } from './syncAllContactMemories';
import { getMemorySyncProgress } from './syncProgress';
import { sendAllUnsentMemories } from './unsentMemories';
import { restoreUnsentMemories } from './unsentMemoryStore';

export const MEMORY_SYNC_RETRY_DELAYS_MS = [30_000, 60_000, 120_000, 300_000];

/**
 * Whether the one-time upload of older memories is complete. These memories were stored only on the
 * device.
 */
const areLegacyLocalMemoriesUploaded = (): boolean => getMemorySyncProgress().status === 'done';

/** Begins or continues the one-time upload of older memories, unless it is complete. */
async function uploadLegacyLocalMemories(signal: AbortSignal): Promise<void> {
  if (areLegacyLocalMemoriesUploaded()) return;
  convertAllContacts();
  await syncAllContactMemories(signal);
}

const SYNC_STEPS: ((signal: AbortSignal) => Promise<void> | void)[] = [
  restoreUnsentMemories,
  uploadLegacyLocalMemories,
  (signal) => sendAllUnsentMemories(() => signal.aborted),
];

/**
 * Sends all memories that the server lacks, until the signal is aborted. Never rejects: after an
 * error in one step, continues with the next step.
 */
async function sendAllMemories(signal: AbortSignal): Promise<void> {
  for (const runStep of SYNC_STEPS) {
    if (signal.aborted) return;
    try {
      await runStep(signal);
    } catch (error) {
      logger.error('[useBackgroundMemorySync] Sync failed', error);
    }
  }
}

/**
 * Uploads memories that the server does not have yet, and repeats failed requests. Returns a
 * function that stops this sync.
 */
export function startBackgroundMemorySync(): () => void {
  let runningSync: AbortController | undefined;
  const retryTimer = createRetryTimer(MEMORY_SYNC_RETRY_DELAYS_MS, () => void sync());

  /**
   * Does nothing if a sync is not possible yet or already in progress. Memories that the running
   * sync misses are sent when the user next returns to the app. Never rejects.
   */
  async function sync(): Promise<void> {
    if (runningSync || isContactMemorySyncPaused() || !hasFirstCidFetchEnded()) return;
    const controller = new AbortController();
    runningSync = controller;
    await sendAllMemories(controller.signal);
    // After an abort, `runningSync` may already belong to a newer sync, so do not clear it.
    if (controller.signal.aborted) return;
    runningSync = undefined;
    // Only the upload of older memories needs a timer. The app sends new memories immediately, and
    // repeats failed requests when the user returns to the app.
    if (areLegacyLocalMemoriesUploaded()) retryTimer.reset();
    else retryTimer.schedule();
  }

  /** Stops the sync in progress. The next call of `sync` starts another one. */
  function cancelSync(): void {
    runningSync?.abort();
    runningSync = undefined;
    retryTimer.reset();
  }

  const appStateListener = AppState.addEventListener('change', (state) => {
    if (state === 'active') void sync();
  });
  const subscriptions = [
    () => appStateListener.remove(),
    subscribeToContactMemorySyncResume(() => void sync()),
    listenToEvent(EVENTS.BIND_CID_READY, () => {
      retryTimer.reset();
      void sync();
    }),
    listenToEvent(EVENTS.LOGOUT, () => {
      // The next sign-in resumes the sync.
      pauseContactMemorySync('session-ending');
      cancelSync();
    }),
  ];
  void sync();

  return () => {
    cancelSync();
    subscriptions.forEach((unsubscribe) => unsubscribe());
  };
}

/** Runs the background sync of memories. Call this hook once, in a component that stays mounted. */
export function useBackgroundMemorySync(): void {
  useEffect(startBackgroundMemorySync, []);
}
