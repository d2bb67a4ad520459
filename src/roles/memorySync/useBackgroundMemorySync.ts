import { useEffect } from 'react';
import { AppState } from 'react-native';
import { logger } from '@/core/diagnostics';
import { EVENTS, listenToEvent } from '@/core/events';
import { getBindCidReadyEmitted } from '@/core/state';
import { convertAllContacts } from './convertContacts';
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

/** Whether the one-time upload of memories that were only on the device is complete. */
const isOneTimeUploadDone = (): boolean => getMemorySyncProgress().status === 'done';

/**
 * Sends memories to the server in the background: the one-time upload of older memories, which is
 * retried until it succeeds, and changes whose requests have failed. Runs when the ids of the
 * conversations are known, when the app returns to the foreground, and when a pause ends. Returns a
 * function that stops the background sync.
 */
export function startBackgroundMemorySync(): () => void {
  /** Aborted when the user signs out, and then replaced for the next session. */
  let session = new AbortController();
  let isRunning = false;
  let retryCount = 0;
  let retryTimer: ReturnType<typeof setTimeout> | undefined;
  let appState = AppState.currentState;

  function resetRetries(): void {
    retryCount = 0;
    clearTimeout(retryTimer);
  }

  function scheduleRetry(): void {
    if (isOneTimeUploadDone()) {
      resetRetries();
      return;
    }
    const delay = MEMORY_SYNC_RETRY_DELAYS_MS[retryCount];
    if (delay === undefined) return;
    retryCount += 1;
    clearTimeout(retryTimer);
    retryTimer = setTimeout(() => void sync(), delay);
  }

  /**
   * Continues the one-time upload if it is not complete, and then sends the unsent changes. Never
   * rejects.
   */
  async function sync(): Promise<void> {
    if (isRunning || isContactMemorySyncPaused() || !getBindCidReadyEmitted()) return;
    isRunning = true;
    const { signal } = session;
    try {
      restoreUnsentMemories();
      if (!isOneTimeUploadDone()) {
        convertAllContacts();
        await syncAllContactMemories(signal);
      }
      await sendAllUnsentMemories(signal);
    } catch (error) {
      logger.error('[useBackgroundMemorySync] Sync failed', error);
    }
    // After a sign-out, do not change `isRunning`, because it now belongs to the next session.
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

  const appStateSubscription = AppState.addEventListener('change', (nextState) => {
    const hasReturned = nextState === 'active' && appState !== 'active';
    appState = nextState;
    if (hasReturned) void sync();
  });
  const subscriptions = [
    () => appStateSubscription.remove(),
    subscribeToContactMemorySyncResume(() => void sync()),
    listenToEvent(EVENTS.BIND_CID_READY, () => {
      resetRetries();
      void sync();
    }),
    listenToEvent(EVENTS.LOGOUT, () => {
      pauseContactMemorySync('session-ending');
      endSession();
    }),
  ];
  void sync();

  return () => {
    endSession();
    subscriptions.forEach((unsubscribe) => unsubscribe());
  };
}

/** Call this hook once, in a component that stays mounted. */
export function useBackgroundMemorySync(): void {
  useEffect(startBackgroundMemorySync, []);
}
