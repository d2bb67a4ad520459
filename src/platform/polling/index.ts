/** All times are in milliseconds. */
export interface PollTiming {
  /** The timeout, counted from the first attempt. */
  maxTime: number;
  /** The delay between the end of an attempt and the start of the next attempt. */
  interval: number;
  /**
   * Without a result, at least this many attempts are made, even if slow responses take longer than
   * `maxTime`. One final attempt always follows.
   */
  minRetries?: number;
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
    // Add `interval` instead of the measured delay. If the phone suspends the app, the delay takes
    // much longer, and the polling would end too early.
    elapsedMs += performance.now() - startedAt + interval;
    await delay(interval);
  }
  // Fetch once more, because the result may have arrived during the last delay.
  return signal.aborted ? undefined : fetchResult();
}
