import {
  requestLockBetweenBrowserTabs,
  waitUntilOtherTabReleasesLock,
} from './requestLockBetweenBrowserTabs';
import type { LockBetweenBrowserTabs } from './types';

export type { LockBetweenBrowserTabs } from './types';
export { runInOneTabAtATime } from './runInOneTabAtATime';

/** If the lock is not granted within this time, another tab holds it. */
const LOCK_TIMEOUT_MS = 1000;
/**
 * The timeout after a reload of the page. On a slow device, the previous page may still hold the
 * lock for some seconds.
 */
const LOCK_TIMEOUT_AFTER_RELOAD_MS = 15_000;

/** Returns the session storage key that is set if this tab had the lock before a reload. */
const getTabLockStorageKey = (name: string): string => `tab-lock:${name}`;

/**
 * Returns whether this tab had the lock before the page was reloaded. Works only once, because the
 * record is deleted.
 */
function deleteLockOwnershipRecord(name: string): boolean {
  const wasOwner = sessionStorage.getItem(getTabLockStorageKey(name)) !== null;
  sessionStorage.removeItem(getTabLockStorageKey(name));
  return wasOwner;
}

/**
 * When the page closes, records whether this tab has the lock. After a reload, the tab then waits
 * longer for the lock, because the previous page may still hold the lock for some seconds.
 */
function recordLockOwnershipOnPageClose(name: string, isOwner: () => boolean): void {
  addEventListener('pagehide', () => {
    if (isOwner()) sessionStorage.setItem(getTabLockStorageKey(name), '');
  });
}

/**
 * - "notHeld": this tab has not had the lock yet. `acquire` requests it.
 * - "held": this tab has the lock, until another tab takes it.
 * - "lost": another tab has taken the lock. `acquire` must not compete for it, but the user can
 *   take it back with `takeOver`.
 */
type LockOwnership = 'notHeld' | 'held' | 'lost';

export function createLockBetweenBrowserTabs(name: string): LockBetweenBrowserTabs {
  const listeners = new Set<() => void>();
  // Over plain HTTP, browsers offer no locks, so treat the lock as held. This is safe, because
  // browsers then also block the file storage that the lock protects.
  let ownership: LockOwnership = navigator.locks ? 'notHeld' : 'held';
  const isHeld = (): boolean => ownership === 'held';

  /** Set while `acquire` waits for the lock. */
  let waiting: { end: Promise<void>; endEarly: () => void } | undefined;
  /** Set while `takeOver` takes the lock from another tab. */
  let takingOver: Promise<void> | undefined;

  /**
   * Whether the previous page of this tab may still hold the lock after a reload. False after the
   * first wait, which is long enough for that page to close.
   */
  let mayPreviousPageHoldLock = deleteLockOwnershipRecord(name);
  recordLockOwnershipOnPageClose(name, () => {
    // After a reload, the old page may still hold the lock for some seconds. If the user reloads
    // again during this time, also record this tab as the owner, so that the new page waits long
    // enough for the lock.
    const isWaitingForPreviousPage = mayPreviousPageHoldLock && waiting !== undefined;
    return isHeld() || isWaitingForPreviousPage;
  });

  function changeOwnership(newOwnership: 'held' | 'lost'): void {
    ownership = newOwnership;
    listeners.forEach((listener) => listener());
  }
  const onLost = () => changeOwnership('lost');

  function startWaiting() {
    const timeoutMs = mayPreviousPageHoldLock ? LOCK_TIMEOUT_AFTER_RELOAD_MS : LOCK_TIMEOUT_MS;
    const { isGranted, endEarly } = waitUntilOtherTabReleasesLock(name, timeoutMs, onLost);
    const end = isGranted.then((hasLock) => {
      waiting = undefined;
      mayPreviousPageHoldLock = false;
      if (hasLock) changeOwnership('held');
    });
    return { end, endEarly };
  }

  async function takeLock(): Promise<void> {
    // First end this tab's earlier request for the lock. Otherwise, one of the two requests could
    // take the lock from the other.
    waiting?.endEarly();
    await waiting?.end;
    if (isHeld()) return;
    await requestLockBetweenBrowserTabs(name, { steal: true }, onLost);
    changeOwnership('held');
  }

  return {
    async acquire() {
      if (ownership === 'notHeld' && !takingOver) waiting ??= startWaiting();
      await waiting?.end;
      // `takeOver` may have been called in the meantime.
      await takingOver?.catch(() => undefined);
      return isHeld();
    },
    async takeOver() {
      if (isHeld()) return;
      takingOver ??= takeLock().finally(() => {
        takingOver = undefined;
      });
      await takingOver;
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
