/** All times are in milliseconds. */
export interface PollTiming {
  /** The timeout, counted from the first attempt. */
  maxTime: number;
  /** The delay between two attempts. */
  interval: number;
  /** Makes at least this many attempts before the final one, even after `maxTime`. */
  minRetries?: number;
  /** The delay before the first attempt. */
  initialDelay?: number;
}

const delay = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/**
 * Calls `fetchResult` repeatedly until it resolves to a value other than undefined. Ignores failed
 * attempts. After the timeout, makes a last attempt, and resolves or rejects with its result. Stops
 * and resolves to undefined if the signal is aborted.
 */
export async function poll<Result>(
  fetchResult: () => Promise<Result | undefined>,
  signal: AbortSignal,
  { maxTime, interval, minRetries = 3, initialDelay = 0 }: PollTiming,
): Promise<Result | undefined> {
  if (initialDelay > 0) await delay(initialDelay);
  let elapsedMs = 0;
  for (let attempts = 0; elapsedMs < maxTime || attempts < minRetries; attempts += 1) {
    if (signal.aborted) return undefined;
    const startedAt = performance.now();
    const result = await fetchResult().catch(() => undefined);
    if (result !== undefined) return result;
    // Count the delay as `interval`, even if it took longer: the phone may have suspended the app
    // in the background, and that time must not shorten the polling.
    elapsedMs += performance.now() - startedAt + interval;
    await delay(interval);
  }
  // The result may have arrived during the last delay.
  return signal.aborted ? undefined : fetchResult();
}
