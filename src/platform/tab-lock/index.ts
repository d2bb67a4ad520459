import type { TabLock } from './types';

export type { TabLock } from './types';

/** If the lock is not granted within this time, another tab holds it. */
const LOCK_TIMEOUT_MS = 1000;
/**
 * The timeout after a reload of the page. It is longer, because a slow device may need some time to
 * release the lock of the previous page.
 */
const LOCK_TIMEOUT_AFTER_RELOAD_MS = 15_000;
const WAIT_STEP_COUNT = 10;

/**
 * - "neverHeld": the lock was never granted to this tab. `acquire` requests it.
 * - "held": this tab has the lock, until another tab takes it.
 * - "lost": another tab has taken the lock. `acquire` must not compete for it, but the user can
 *   take it back with `takeOver`.
 */
type LockState = 'neverHeld' | 'held' | 'lost';

/**
 * Waits for the given time in several short steps, so that a busy page can react to a granted lock
 * in between. With a single timer, the page could notice the timeout before the lock, and assume
 * that another tab holds the lock.
 */
async function waitWhileResponsive(timeMs: number): Promise<void> {
  for (let step = 0; step < WAIT_STEP_COUNT; step += 1) {
    await new Promise((resolve) => setTimeout(resolve, timeMs / WAIT_STEP_COUNT));
  }
}

/** The key in the session storage, which belongs to the tab and survives a reload. */
const getOwnerKey = (name: string): string => `tab-lock:${name}`;

/** Returns whether this tab held the lock before its page was reloaded, and removes the record. */
function takeOwnerRecord(name: string): boolean {
  const wasOwner = sessionStorage.getItem(getOwnerKey(name)) !== null;
  sessionStorage.removeItem(getOwnerKey(name));
  return wasOwner;
}

export function createTabLock(name: string): TabLock {
  const listeners = new Set<() => void>();
  // Browsers do not offer locks to pages over plain HTTP. Such pages have no shared database files
  // either, so treat the lock as held.
  let state: LockState = navigator.locks ? 'neverHeld' : 'held';
  const isHeld = (): boolean => state === 'held';
  const changeState = (newState: 'held' | 'lost'): void => {
    state = newState;
    listeners.forEach((listener) => listener());
  };

  /** The running call of `takeOver`. */
  let takeover: Promise<void> | undefined;
  /** The running request of `acquire`. All calls of `acquire` share it. */
  let pendingWait: { isOver: Promise<void>; stop: () => void } | undefined;

  const wasOwnerBeforeReload = takeOwnerRecord(name);
  addEventListener('pagehide', () => {
    // Record that this tab has the lock. Also keep the record if the page is reloaded while it
    // still waits for the previous page's lock, so that the next page uses the longer timeout, too.
    const isWaitingForPredecessor = wasOwnerBeforeReload && pendingWait !== undefined;
    if (isHeld() || isWaitingForPredecessor) sessionStorage.setItem(getOwnerKey(name), '');
  });

  /**
   * Requests the lock. Resolves when this tab has the lock, which it keeps until another tab takes
   * it. Rejects if the lock is not granted. Never make two requests at once: the second could take
   * the lock from the first, which would look as if another tab had taken it.
   */
  const requestLock = (options: LockOptions): Promise<void> =>
    new Promise((resolve, reject) => {
      const onGranted = (lock: Lock | null): Promise<never> => {
        if (!lock) throw new Error('Another tab has the lock');
        changeState('held');
        resolve();
        // Never resolve, because the browser would release the lock.
        return new Promise(() => undefined);
      };
      navigator.locks.request(name, options, onGranted).catch((error: unknown) => {
        // The request also rejects when another tab takes the lock after this tab has got it. The
        // lock is then lost.
        if (isHeld()) changeState('lost');
        reject(error);
      });
    });

  /** Resolves when the lock is granted, or when the signal ends the wait. Never rejects. */
  const waitForLock = async (signal: AbortSignal): Promise<void> => {
    await requestLock({ signal })
      // Try once more, because the lock may have become free at the end of the timeout.
      .catch(() => requestLock({ ifAvailable: true }))
      .catch(() => undefined);
    pendingWait = undefined;
  };

  const startWaiting = () => {
    const controller = new AbortController();
    const stop = () => controller.abort();
    const timeoutMs = wasOwnerBeforeReload ? LOCK_TIMEOUT_AFTER_RELOAD_MS : LOCK_TIMEOUT_MS;
    void waitWhileResponsive(timeoutMs).then(stop);
    return { isOver: waitForLock(controller.signal), stop };
  };

  const takeLock = async (): Promise<void> => {
    pendingWait?.stop();
    await pendingWait?.isOver;
    if (!isHeld()) await requestLock({ steal: true });
  };

  return {
    async acquire() {
      if (state === 'neverHeld' && !takeover) {
        pendingWait ??= startWaiting();
        await pendingWait.isOver;
      }
      // If `takeOver` is running, wait for it, because it decides whether this tab has the lock.
      await takeover?.catch(() => undefined);
      return isHeld();
    },
    async takeOver() {
      if (isHeld()) return;
      takeover ??= takeLock().finally(() => {
        takeover = undefined;
      });
      await takeover;
    },
    isHeld,
    subscribe(listener) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
  };
}
