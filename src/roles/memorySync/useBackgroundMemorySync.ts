import { useEffect } from 'react';
import { AppState } from 'react-native';
import { logger } from '@/core/diagnostics';
import { EVENTS, listen } from '@/core/events';
import { getBindCidReadyEmitted } from '@/core/state';
import { convertAllContacts } from './convertContacts';
import {
  isContactMemorySyncPaused,
  pauseContactMemorySync,
  subscribeToContactMemorySyncResume,
} from './pause';
import { syncAllContactMemories } from './syncAllContactMemories';
import { getMemorySyncProgress } from './syncProgress';
import { sendAllUnsentMemories } from './unsentMemories';
import { restoreWaitingMemories } from './waitingMemories';

export const MEMORY_SYNC_RETRY_DELAYS_MS = [30_000, 60_000, 120_000, 300_000];

const isDone = (): boolean => getMemorySyncProgress().status === 'done';

/**
 * Keeps at the upload of older memories until the server has them all. At the start, and whenever
 * the user comes back, it also sends changes that have failed.
 */
export function startBackgroundMemorySync(): () => void {
  let isRunning = false;
  let session = new AbortController();
  let retries = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let appState = AppState.currentState;

  function resetRetries(): void {
    retries = 0;
    clearTimeout(timer);
  }

  function scheduleRetry(): void {
    if (isDone()) {
      resetRetries();
      return;
    }
    const delay = MEMORY_SYNC_RETRY_DELAYS_MS[retries];
    if (delay === undefined) return;
    retries += 1;
    clearTimeout(timer);
    timer = setTimeout(() => void run(), delay);
  }

  async function run(): Promise<void> {
    if (isRunning || isContactMemorySyncPaused() || !getBindCidReadyEmitted()) return;
    isRunning = true;
    const { signal } = session;
    try {
      restoreWaitingMemories();
      if (!isDone()) {
        convertAllContacts();
        await syncAllContactMemories(signal);
      }
      await sendAllUnsentMemories(signal);
    } catch (error) {
      logger.error('[useBackgroundMemorySync] Sync failed', error);
    }
    if (signal.aborted) return;
    isRunning = false;
    scheduleRetry();
  }

  function endSession(): void {
    session.abort();
    session = new AbortController();
    isRunning = false;
    resetRetries();
  }

  const appStateSubscription = AppState.addEventListener('change', (next) => {
    const isBack = next === 'active' && appState !== 'active';
    appState = next;
    if (isBack) void run();
  });
  const stops = [
    () => appStateSubscription.remove(),
    subscribeToContactMemorySyncResume(() => void run()),
    listen(EVENTS.BIND_CID_READY, () => {
      resetRetries();
      void run();
    }),
    listen(EVENTS.LOGOUT, () => {
      pauseContactMemorySync('session-ending');
      endSession();
    }),
  ];
  void run();

  return () => {
    endSession();
    stops.forEach((stop) => stop());
  };
}

/** Mounted once, for the life of the app. */
export function useBackgroundMemorySync(): void {
  useEffect(startBackgroundMemorySync, []);
}
