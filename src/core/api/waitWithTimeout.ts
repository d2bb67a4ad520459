const DEFAULT_TIMEOUT_MS = 3000;

/**
 * Waits for a result, but resolves to undefined after a timeout. The work itself continues. Use
 * this function for requests that may never end while the device is offline.
 */
export function waitWithTimeout<T>(
  work: Promise<T>,
  timeoutMs = DEFAULT_TIMEOUT_MS,
): Promise<T | undefined> {
  let timer: ReturnType<typeof setTimeout>;
  const timeout = new Promise<undefined>((resolve) => {
    timer = setTimeout(resolve, timeoutMs, undefined);
  });
  return Promise.race([work, timeout]).finally(() => clearTimeout(timer));
}
