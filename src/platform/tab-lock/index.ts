import type { TabLock } from './types';

export type { TabLock } from './types';

/** How long to wait for the lock before another tab counts as its owner. */
const TIMEOUT_MS = 1000;
/** After a reload of this tab, a slow device may take longer to release the lock of the old page. */
const TIMEOUT_AFTER_RELOAD_MS = 15_000;

export function createTabLock(name: string): TabLock {
  const listeners = new Set<() => void>();
  // Insecure pages have neither locks nor shared database files, so there is nothing to protect.
  let state: 'free' | 'held' | 'lost' = navigator.locks ? 'free' : 'held';
  const isHeld = (): boolean => state === 'held';
  const changeState = (newState: 'held' | 'lost'): void => {
    state = newState;
    listeners.forEach((listener) => listener());
  };

  let newestLock: Lock | null = null;
  let isTakingOver = false;

  /**
   * Resolves when the lock is granted, and rejects if it is not. The tab then keeps the lock until
   * another tab steals it.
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
        // The browser releases the lock when this promise settles.
        return new Promise(() => undefined);
      };
      navigator.locks.request(name, options, onGranted).catch((error: unknown) => {
        // If `acquire` gets the lock during `takeOver`, this tab steals it from itself. That is no loss.
        const isLost = grantedLock && grantedLock === newestLock && !isTakingOver;
        if (isLost) changeState('lost');
        reject(error);
      });
    });

  // Session storage belongs to this tab, and survives its reload.
  const ownerKey = `tab-lock:${name}`;
  const hadLockBeforeReload = sessionStorage.getItem(ownerKey) !== null;
  sessionStorage.removeItem(ownerKey);
  addEventListener('pagehide', () => {
    if (isHeld()) sessionStorage.setItem(ownerKey, '');
  });

  let waiting: Promise<void> | undefined;
  let stopWaiting = (): void => undefined;
  const waitForLock = async (): Promise<void> => {
    const timeout = new AbortController();
    stopWaiting = () => timeout.abort();
    setTimeout(stopWaiting, hadLockBeforeReload ? TIMEOUT_AFTER_RELOAD_MS : TIMEOUT_MS);
    await requestLock({ signal: timeout.signal })
      // A busy device may abort before it notices that the lock is free, so ask once more.
      .catch(() => requestLock({ ifAvailable: true }))
      .catch(() => undefined);
    waiting = undefined;
  };

  return {
    async acquire() {
      if (state === 'free') {
        // Concurrent calls share one request, because two requests would block each other.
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
      // Concurrent calls of `acquire` need not wait any longer.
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
