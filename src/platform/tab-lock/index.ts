import { requestLockWithoutStealing, requestTabLock } from './requestTabLock';
import type { TabLock } from './types';

export type { TabLock } from './types';
export { runInOneTabAtATime } from './runInOneTabAtATime';

/** If the lock is not granted within this time, another tab holds it. */
const LOCK_TIMEOUT_MS = 1000;
/**
 * The timeout after a reload of the page. It is longer, because a slow device may need some time to
 * release the lock of the previous page.
 */
const LOCK_TIMEOUT_AFTER_RELOAD_MS = 15_000;

/** Under this key, the session storage records that this tab had the lock before a reload. */
const getLockOwnershipRecordKey = (name: string): string => `tab-lock:${name}`;

/**
 * Returns whether this tab had the lock before the page was reloaded. Works only once, because the
 * record is deleted.
 */
function deleteLockOwnershipRecord(name: string): boolean {
  const wasOwner = sessionStorage.getItem(getLockOwnershipRecordKey(name)) !== null;
  sessionStorage.removeItem(getLockOwnershipRecordKey(name));
  return wasOwner;
}

/**
 * When the page closes, stores whether this tab has the lock. After a reload, the tab then waits
 * longer to get the lock back.
 */
function recordLockOwnershipOnPageClose(name: string, isOwner: () => boolean): void {
  addEventListener('pagehide', () => {
    if (isOwner()) sessionStorage.setItem(getLockOwnershipRecordKey(name), '');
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
type TabLockState =
  | { kind: 'neverHeld' | 'held' | 'lost' }
  | { kind: 'waiting'; end: Promise<void>; stop: () => void }
  | { kind: 'takingOver'; end: Promise<void> };

export function createTabLock(name: string): TabLock {
  const listeners = new Set<() => void>();
  // Over plain HTTP, browsers have no `navigator.locks`. Such a page shares no database files with
  // other tabs, so it can always work as if it had the lock.
  let state: TabLockState = { kind: navigator.locks ? 'neverHeld' : 'held' };
  const isHeld = (): boolean => state.kind === 'held';

  const changeOwner = (kind: 'held' | 'lost'): void => {
    state = { kind };
    listeners.forEach((listener) => listener());
  };
  const lockEvents = { onGranted: () => changeOwner('held'), onLost: () => changeOwner('lost') };

  const wasOwnerBeforeReload = deleteLockOwnershipRecord(name);
  recordLockOwnershipOnPageClose(name, () => {
    // The user may reload the page again while it still waits for the lock. Then keep the record,
    // too, so that the next page also uses the longer timeout.
    const isWaitingForPredecessor = wasOwnerBeforeReload && state.kind === 'waiting';
    return isHeld() || isWaitingForPredecessor;
  });

  function startWaiting(): void {
    const timeoutMs = wasOwnerBeforeReload ? LOCK_TIMEOUT_AFTER_RELOAD_MS : LOCK_TIMEOUT_MS;
    const request = requestLockWithoutStealing(name, timeoutMs, lockEvents);
    const end = request.end.catch(() => {
      // If `takeOver` has stopped this request, keep the state that `takeOver` has set.
      if (state === waiting) state = { kind: 'neverHeld' };
    });
    const waiting: TabLockState = { kind: 'waiting', end, stop: request.stop };
    state = waiting;
  }

  /** Ends the request of `acquire`, if there is one. */
  async function stopWaiting(previous: TabLockState): Promise<void> {
    if (previous.kind !== 'waiting') return;
    previous.stop();
    await previous.end;
  }

  /**
   * Takes the lock from another tab. `previous` is the state of this tab before `takeOver` was
   * called.
   */
  async function takeLock(previous: TabLockState): Promise<void> {
    // First end this tab's earlier request for the lock. Otherwise, one of the two requests could
    // take the lock from the other.
    await stopWaiting(previous);
    if (isHeld()) return;
    try {
      await requestTabLock(name, { steal: true }, lockEvents);
    } catch (error) {
      state = { kind: previous.kind === 'lost' ? 'lost' : 'neverHeld' };
      throw error;
    }
  }

  return {
    async acquire() {
      if (state.kind === 'neverHeld') startWaiting();
      // If `takeOver` is called while this tab waits, a second request begins, so wait for that
      // request, too.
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
