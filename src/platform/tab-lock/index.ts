import type { TabLock } from './types';

export type { TabLock } from './types';

/** If the lock is not granted within this time, another tab holds it. */
const LOCK_TIMEOUT_MS = 1000;
/**
 * A longer timeout after a reload, because a slow device may need some time to release the lock of
 * the previous page.
 */
const LOCK_TIMEOUT_AFTER_RELOAD_MS = 15_000;

/** "lost": another tab has taken the lock from this one, so `acquire` must not compete for it. */
type LockState = 'free' | 'held' | 'lost';

export function createTabLock(name: string): TabLock {
  const listeners = new Set<() => void>();
  // Pages over plain HTTP have no locks. They have no shared database files either, so the tab can
  // always work.
  let state: LockState = navigator.locks ? 'free' : 'held';
  const isHeld = (): boolean => state === 'held';
  const changeState = (newState: 'held' | 'lost'): void => {
    state = newState;
    listeners.forEach((listener) => listener());
  };

  // If `acquire` and `takeOver` run at the same time, this tab may take the lock from itself. The
  // following two variables detect this.
  let newestLock: Lock | null = null;
  let isTakingOver = false;

  /**
   * Requests the lock. Resolves when the lock is granted, and rejects if it is not. The tab then
   * holds the lock until another tab takes it.
   */
  const requestLock = (options: LockOptions): Promise<void> =>
    new Promise((resolve, reject) => {
      let grantedLock: Lock | null = null;
      const onGranted = (lock: Lock | null): Promise<never> => {
        if (!lock) throw new Error('Another tab has the lock');
        grantedLock = lock;
        newestLock = lock;
        changeState('held');
        resolve();
        // Never resolve, because the browser would release the lock.
        return new Promise(() => undefined);
      };
      navigator.locks.request(name, options, onGranted).catch((error: unknown) => {
        // If `acquire` gets the lock while `takeOver` is running, this tab takes the lock from
        // itself. Do not count this as a loss.
        const isLost = grantedLock && grantedLock === newestLock && !isTakingOver;
        if (isLost) changeState('lost');
        reject(error);
      });
    });

  // The key in the session storage that records whether this tab has held the lock. The session
  // storage belongs to the tab and survives a reload.
  const ownerKey = `tab-lock:${name}`;
  const hadLockBeforeReload = sessionStorage.getItem(ownerKey) !== null;
  sessionStorage.removeItem(ownerKey);
  addEventListener('pagehide', () => {
    if (isHeld()) sessionStorage.setItem(ownerKey, '');
  });

  /** The request of `acquire` that is waiting for the lock. */
  let waiting: Promise<void> | undefined;
  let stopWaiting = (): void => undefined;
  const waitForLock = async (): Promise<void> => {
    const timeout = new AbortController();
    stopWaiting = () => timeout.abort();
    setTimeout(stopWaiting, hadLockBeforeReload ? LOCK_TIMEOUT_AFTER_RELOAD_MS : LOCK_TIMEOUT_MS);
    await requestLock({ signal: timeout.signal })
      // Try once more: a busy device may report the timeout before it notices that the lock is
      // free.
      .catch(() => requestLock({ ifAvailable: true }))
      .catch(() => undefined);
    waiting = undefined;
  };

  return {
    async acquire() {
      if (state === 'free') {
        // Concurrent calls share one request, because two requests from the same tab would block
        // each other.
        waiting ??= waitForLock();
        await waiting;
      }
      return isHeld();
    },
    async takeOver() {
      isTakingOver = true;
      try {
        if (!isHeld()) await requestLock({ steal: true });
      } finally {
        isTakingOver = false;
      }
      // This tab has the lock now, so calls of `acquire` need not wait for it any longer.
      stopWaiting();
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
