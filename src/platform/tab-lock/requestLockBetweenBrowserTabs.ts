/**
 * Requests a lock from the browser. Resolves when this tab has the lock, which it keeps until
 * another tab takes it with the option `steal`. `onLost` is called in that case. Rejects if the
 * lock is not granted.
 */
export const requestLockBetweenBrowserTabs = (
  name: string,
  options: LockOptions,
  onLost: () => void,
): Promise<void> =>
  new Promise((resolve, reject) => {
    let isGranted = false;
    // The browser calls this function with the lock, or with null if the lock is not available. It
    // releases the lock when the returned promise settles, so this promise never does.
    const keepLock = (lock: Lock | null): Promise<never> => {
      if (!lock) throw new Error('Another tab has the lock');
      isGranted = true;
      resolve();
      return new Promise(() => undefined);
    };
    navigator.locks.request(name, options, keepLock).catch((error: unknown) => {
      // If this tab already had the lock, the error means that another tab has taken the lock.
      if (isGranted) onLost();
      else reject(error);
    });
  });

const WAIT_STEP_COUNT = 10;

/**
 * Waits with several short timers, because only one of them can end while the browser has frozen
 * the page. A single long timer could end during that time. The timeout would then pass before the
 * page handles a lock that the browser has already granted.
 */
async function waitExcludingFrozenTime(timeMs: number): Promise<void> {
  for (let step = 0; step < WAIT_STEP_COUNT; step += 1) {
    await new Promise((resolve) => setTimeout(resolve, timeMs / WAIT_STEP_COUNT));
  }
}

export interface PendingLockRequest {
  /** Resolves to whether this tab has received the lock. Never rejects. */
  hasLock: Promise<boolean>;
  /** Stops waiting before the timeout, and makes one last attempt to get the lock. */
  endEarly: () => void;
}

/** Requests a lock, and gives up if another tab still has it after the timeout. */
export function requestLockWithTimeout(
  name: string,
  timeoutMs: number,
  onLost: () => void,
): PendingLockRequest {
  const controller = new AbortController();
  const endEarly = () => controller.abort();
  void waitExcludingFrozenTime(timeoutMs).then(endEarly);
  const hasLock = requestLockBetweenBrowserTabs(name, { signal: controller.signal }, onLost)
    // Check once more whether the lock is free, because another tab may have released the lock at
    // the moment of the timeout.
    .catch(() => requestLockBetweenBrowserTabs(name, { ifAvailable: true }, onLost))
    .then(
      () => true,
      () => false,
    );
  return { hasLock, endEarly };
}
