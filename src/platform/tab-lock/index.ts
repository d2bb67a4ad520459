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

/** Under this key, the session storage records that this tab had the lock before a reload. */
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
 * - "neverHeld": the lock was never granted to this tab. `acquire` requests it.
 * - "waiting": `acquire` waits for the lock. If it is not granted, the next state is "neverHeld".
 * - "takingOver": `takeOver` takes the lock from another tab.
 * - "held": this tab has the lock, until another tab takes it.
 * - "lost": another tab has taken the lock. `acquire` must not compete for it, but the user can
 *   take it back with `takeOver`.
 */
type LockBetweenBrowserTabsState =
  | { kind: 'neverHeld' | 'held' | 'lost' }
  | { kind: 'waiting'; end: Promise<void>; stop: () => void }
  | { kind: 'takingOver'; end: Promise<void> };

export function createLockBetweenBrowserTabs(name: string): LockBetweenBrowserTabs {
  const listeners = new Set<() => void>();
  // Over plain HTTP, browsers offer no locks, so treat the lock as held. This is safe, because
  // browsers then also block the file storage that the lock protects.
  let state: LockBetweenBrowserTabsState = { kind: navigator.locks ? 'neverHeld' : 'held' };
  const isHeld = (): boolean => state.kind === 'held';

  const changeOwner = (kind: 'held' | 'lost'): void => {
    state = { kind };
    listeners.forEach((listener) => listener());
  };
  const lockEvents = { onGranted: () => changeOwner('held'), onLost: () => changeOwner('lost') };

  const wasOwnerBeforeReload = deleteLockOwnershipRecord(name);
  recordLockOwnershipOnPageClose(name, () => {
    // If this tab had the lock before the reload and is waiting to get it back, treat the tab as
    // the owner. Otherwise, after another reload, the new page would not wait long enough for the
    // old page to release the lock.
    const isWaitingForPredecessor = wasOwnerBeforeReload && state.kind === 'waiting';
    return isHeld() || isWaitingForPredecessor;
  });

  function startWaiting(): void {
    const timeoutMs = wasOwnerBeforeReload ? LOCK_TIMEOUT_AFTER_RELOAD_MS : LOCK_TIMEOUT_MS;
    const request = waitUntilOtherTabReleasesLock(name, timeoutMs, lockEvents);
    const end = request.end.catch(() => {
      // The request has ended without the lock. If `takeOver` has stopped the request, `state`
      // already has a newer value, so keep this value.
      if (state === waiting) state = { kind: 'neverHeld' };
    });
    const waiting: LockBetweenBrowserTabsState = { kind: 'waiting', end, stop: request.stop };
    state = waiting;
  }

  /** Ends this tab's request for the lock, if the tab is still waiting for the lock. */
  async function stopWaiting(previous: LockBetweenBrowserTabsState): Promise<void> {
    if (previous.kind !== 'waiting') return;
    previous.stop();
    await previous.end;
  }

  /**
   * Takes the lock from another tab. If this fails, the new state depends on `previous`, the state
   * before the attempt.
   */
  async function takeLock(previous: LockBetweenBrowserTabsState): Promise<void> {
    // First end this tab's earlier request for the lock. Otherwise, one of the two requests could
    // take the lock from the other.
    await stopWaiting(previous);
    if (isHeld()) return;
    try {
      await requestLockBetweenBrowserTabs(name, { steal: true }, lockEvents);
    } catch (error) {
      state = { kind: previous.kind === 'lost' ? 'lost' : 'neverHeld' };
      throw error;
    }
  }

  return {
    async acquire() {
      if (state.kind === 'neverHeld') startWaiting();
      // While this tab waits for the lock, `takeOver` can start another request for the lock. So
      // wait until no request is left.
      while ('end' in state) await state.end.catch(() => undefined);
      return isHeld();
    },
    async takeOver() {
      if (isHeld()) return;
      if (state.kind !== 'takingOver') state = { kind: 'takingOver', end: takeLock(state) };
      await state.end;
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
