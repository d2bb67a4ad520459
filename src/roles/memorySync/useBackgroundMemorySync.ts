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

/**
 * Whether the one-time upload of older memories is complete. These memories were stored only on the
 * device.
 */
const isOneTimeUploadDone = (): boolean => getMemorySyncProgress().status === 'done';

/**
 * Returns a timer for retries. `schedule` runs `retry` after a delay, and each further call of
 * `schedule` uses the next delay.
 */
function createRetryTimer(delaysMs: readonly number[], retry: () => void) {
  let retryCount = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  return {
    /**
     * Schedules a retry after the next delay. After the last delay, does nothing until `reset` is
     * called.
     */
    schedule(): void {
      const delay = delaysMs[retryCount];
      if (delay === undefined) return;
      retryCount += 1;
      clearTimeout(timer);
      timer = setTimeout(retry, delay);
    },
    /** Cancels a scheduled retry. The next retry begins with the first delay again. */
    reset(): void {
      retryCount = 0;
      clearTimeout(timer);
    },
  };
}

/**
 * Calls the listener whenever the app returns to the foreground. Returns a function that
 * unsubscribes.
 */
function subscribeToForeground(listener: () => void): () => void {
  let appState = AppState.currentState;
  const subscription = AppState.addEventListener('change', (nextState) => {
    const hasReturned = nextState === 'active' && appState !== 'active';
    appState = nextState;
    if (hasReturned) listener();
  });
  return () => subscription.remove();
}

/**
 * Sends memories to the server in the background: the one-time upload of older memories, which is
 * retried until it succeeds, and changes whose requests have failed. Runs when the ids of the
 * conversations are known, when the app returns to the foreground, and when a pause ends. Returns a
 * function that stops the background sync.
 */
export function startBackgroundMemorySync(): () => void {
  const createSession = () => ({ controller: new AbortController(), isRunning: false });
  /**
   * The sync session. At a sign-out, `endSession` stops the running sync and creates another
   * session.
   */
  let session = createSession();
  const retryTimer = createRetryTimer(MEMORY_SYNC_RETRY_DELAYS_MS, () => void sync());

  /**
   * Continues the one-time upload if it is not complete, and then sends the unsent changes. Never
   * rejects.
   */
  async function sync(): Promise<void> {
    if (session.isRunning || isContactMemorySyncPaused() || !getBindCidReadyEmitted()) return;
    const currentSession = session;
    const { signal } = currentSession.controller;
    currentSession.isRunning = true;
    try {
      restoreUnsentMemories();
      if (!isOneTimeUploadDone()) {
        convertAllContacts();
        await syncAllContactMemories(signal);
      }
      await sendAllUnsentMemories(signal);
    } catch (error) {
      logger.error('[useBackgroundMemorySync] Sync failed', error);
    } finally {
      currentSession.isRunning = false;
    }
    if (signal.aborted) return;
    // Only the upload is retried after a delay. Changes that have failed again are sent when the
    // app next returns to the foreground, or when the user opens the role's memories.
    if (isOneTimeUploadDone()) retryTimer.reset();
    else retryTimer.schedule();
  }

  function endSession(): void {
    session.controller.abort();
    session = createSession();
    retryTimer.reset();
  }

  const subscriptions = [
    subscribeToForeground(() => void sync()),
    subscribeToContactMemorySyncResume(() => void sync()),
    listenToEvent(EVENTS.BIND_CID_READY, () => {
      retryTimer.reset();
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

/** Runs the background sync of memories. Call this hook once, in a component that stays mounted. */
export function useBackgroundMemorySync(): void {
  useEffect(startBackgroundMemorySync, []);
}
