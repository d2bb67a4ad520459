import type { TabLock } from './types';

export type { TabLock } from './types';

/** Milliseconds in line before another tab counts as the owner. */
const PATIENCE = 1000;
/** A slow device takes longer to let go of a page that this tab has just reloaded. */
const PATIENCE_AFTER_RELOAD = 15_000;

export function createTabLock(name: string): TabLock {
  const listeners = new Set<() => void>();
  // Without locks there is no shared file either: browsers offer both to secure pages only.
  let state: 'free' | 'held' | 'lost' = navigator.locks ? 'free' : 'held';
  const isHeld = (): boolean => state === 'held';
  const enter = (next: 'held' | 'lost'): void => {
    state = next;
    listeners.forEach((listener) => listener());
  };

  let newest: Lock | null = null;
  let isTakingOver = false;

  /** Settles when the lock is granted or refused; the lock itself is held until it is stolen. */
  const request = (options: LockOptions): Promise<void> =>
    new Promise((resolve, reject) => {
      let own: Lock | null = null;
      const hold = (lock: Lock | null): Promise<never> => {
        if (!lock) throw new Error('Another tab has the lock');
        own = newest = lock;
        enter('held');
        resolve();
        return new Promise(() => undefined);
      };
      navigator.locks.request(name, options, hold).catch((error: unknown) => {
        // A tab takes over from itself when its turn in the line comes at the same moment.
        if (own && own === newest && !isTakingOver) enter('lost');
        reject(error);
      });
    });

  // What a tab notes for itself outlives its reload, and no other tab reads it.
  const ownerMark = `tab-lock:${name}`;
  const wasOwner = sessionStorage.getItem(ownerMark) !== null;
  sessionStorage.removeItem(ownerMark);
  addEventListener('pagehide', () => {
    if (isHeld()) sessionStorage.setItem(ownerMark, '');
  });

  let attempt: Promise<void> | undefined;
  let stopWaiting = (): void => undefined;
  const waitInLine = async (): Promise<void> => {
    const patience = new AbortController();
    stopWaiting = () => patience.abort();
    setTimeout(stopWaiting, wasOwner ? PATIENCE_AFTER_RELOAD : PATIENCE);
    await request({ signal: patience.signal })
      // A slow device may have been busy for so long that it has not heard of its turn.
      .catch(() => request({ ifAvailable: true }))
      .catch(() => undefined);
    attempt = undefined;
  };

  return {
    async acquire() {
      // Two requests of one tab would wait for each other.
      if (state === 'free') await (attempt ??= waitInLine());
      return isHeld();
    },
    async takeOver() {
      isTakingOver = true;
      if (!isHeld()) await request({ steal: true });
      isTakingOver = false;
      // Whoever still waits in this tab need not any more.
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
