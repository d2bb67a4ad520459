import type { TabLock } from './types';

export type { TabLock } from './types';

/** A page that is being reloaded may hold its lock a moment longer. */
const PATIENCE = 1000;

export function createTabLock(name: string): TabLock {
  const listeners = new Set<() => void>();
  let state: 'free' | 'held' | 'lost' = 'free';
  const isHeld = (): boolean => state === 'held';

  /** Settles when the lock is granted or refused; the lock itself is held until it is stolen. */
  const request = (options: LockOptions): Promise<void> =>
    new Promise((resolve, reject) => {
      const hold = (): Promise<never> => {
        state = 'held';
        resolve();
        return new Promise(() => undefined);
      };
      navigator.locks.request(name, options, hold).catch((error: unknown) => {
        if (isHeld()) {
          state = 'lost';
          listeners.forEach((listener) => listener());
        }
        reject(error);
      });
    });

  return {
    async acquire() {
      // Without locks there is no shared file either: browsers offer both to secure pages only.
      if (!navigator.locks) return true;
      if (state !== 'free') return isHeld();
      const patience = new AbortController();
      setTimeout(() => patience.abort(), PATIENCE);
      await request({ signal: patience.signal }).catch(() => undefined);
      return isHeld();
    },
    async takeOver() {
      if (navigator.locks && !isHeld()) await request({ steal: true });
    },
    onLost(listener) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
  };
}
