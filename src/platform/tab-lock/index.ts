import { readWhetherPreviousPageHadLock, recordLockWhenPageCloses } from './previousPage';
import {
  requestLockBetweenBrowserTabs,
  requestLockWithTimeout,
  type PendingLockRequest,
} from './requestLockBetweenBrowserTabs';
import type { LockBetweenBrowserTabs } from './types';

export type { LockBetweenBrowserTabs } from './types';
export { runInOneTabAtATime } from './runInOneTabAtATime';

/** If the lock is not granted within this time, another tab holds it. */
const LOCK_TIMEOUT_MS = 1000;
/** The timeout if the previous page of this tab may still hold the lock. */
const LOCK_TIMEOUT_AFTER_RELOAD_MS = 15_000;

type LockState =
  /** This tab does not have the lock, but `acquire` can request it. */
  | { kind: 'notHeld' }
  /** `acquire` is waiting for the lock. `end` resolves when the request has succeeded or failed. */
  | { kind: 'requested'; request: PendingLockRequest; end: Promise<void> }
  /** `takeOver` is taking the lock from another tab. `end` rejects if that fails. */
  | { kind: 'takingOver'; end: Promise<void> }
  | { kind: 'held' }
  /** Another tab has taken the lock. Only `takeOver` can take it back. */
  | { kind: 'lost' };

/** Creates a lock between the tabs of a browser. Phones use `index.native.ts`. */
export function createLockBetweenBrowserTabs(name: string): LockBetweenBrowserTabs {
  const listeners = new Set<() => void>();
  // Over plain HTTP, browsers offer no locks, so treat the lock as held. This is safe, because
  // browsers then also block the file storage that the lock protects.
  let state: LockState = { kind: navigator.locks ? 'notHeld' : 'held' };
  const isHeld = (): boolean => state.kind === 'held';

  /**
   * Whether the previous page of this tab may still hold the lock, for example after a reload.
   * False after the first request for the lock, whose long timeout gives that page time to close.
   */
  let mayPreviousPageHoldLock = readWhetherPreviousPageHadLock(name);
  recordLockWhenPageCloses(name, () => {
    // Return true if the next page of this tab must wait longer for the lock, because this page has
    // the lock or is itself still waiting for the previous page to release it.
    const isWaitingForPreviousPage = mayPreviousPageHoldLock && state.kind === 'requested';
    return isHeld() || isWaitingForPreviousPage;
  });

  function changeOwnership(kind: 'held' | 'lost'): void {
    state = { kind };
    listeners.forEach((listener) => listener());
  }
  const onLost = () => changeOwnership('lost');

  function requestLock(): void {
    const timeoutMs = mayPreviousPageHoldLock ? LOCK_TIMEOUT_AFTER_RELOAD_MS : LOCK_TIMEOUT_MS;
    const request = requestLockWithTimeout(name, timeoutMs, onLost);
    state = { kind: 'requested', request, end: handleRequestResult(request) };
  }

  async function handleRequestResult(request: PendingLockRequest): Promise<void> {
    const hasLock = await request.hasLock;
    mayPreviousPageHoldLock = false;
    // If `takeOver` was called during this request, `stealLock` handles the result.
    if (state.kind !== 'requested') return;
    if (hasLock) changeOwnership('held');
    else state = { kind: 'notHeld' };
  }

  /**
   * Takes the lock, if necessary from another tab. `previous` is the state before this call. After
   * a failure, `acquire` can request the lock again, unless another tab had taken it from this tab.
   */
  async function stealLock(previous: LockState): Promise<void> {
    let hasLock = false;
    if (previous.kind === 'requested') {
      // First end the earlier request. Otherwise, the new request could take the lock from the
      // earlier one, and `onLost` would be called although this tab has the lock.
      previous.request.endEarly();
      hasLock = await previous.request.hasLock;
    }
    try {
      if (!hasLock) await requestLockBetweenBrowserTabs(name, { steal: true }, onLost);
    } catch (error) {
      state = { kind: previous.kind === 'lost' ? 'lost' : 'notHeld' };
      throw error;
    }
    changeOwnership('held');
  }

  return {
    async acquire() {
      if (state.kind === 'notHeld') requestLock();
      // `takeOver` may begin during the request, so check the state again after each wait.
      while (state.kind === 'requested' || state.kind === 'takingOver') {
        await state.end.catch(() => undefined);
      }
      return isHeld();
    },
    async takeOver() {
      if (isHeld()) return;
      if (state.kind !== 'takingOver') state = { kind: 'takingOver', end: stealLock(state) };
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
