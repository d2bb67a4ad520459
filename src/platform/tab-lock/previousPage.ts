/*
 * When the user reloads a page, the previous page may still hold a lock for some seconds. So each
 * page records in the tab's session storage that it has a lock, and the next page of the tab waits
 * longer for this lock.
 */

const getStorageKey = (lockName: string): string => `tab-lock:${lockName}`;

/** Returns whether the previous page of this tab had the lock. Deletes the record of that page. */
export function readWhetherPreviousPageHadLock(lockName: string): boolean {
  const hadLock = sessionStorage.getItem(getStorageKey(lockName)) !== null;
  sessionStorage.removeItem(getStorageKey(lockName));
  return hadLock;
}

export function recordLockWhenPageCloses(lockName: string, hasLock: () => boolean): void {
  addEventListener('pagehide', () => {
    if (hasLock()) sessionStorage.setItem(getStorageKey(lockName), '');
  });
}
