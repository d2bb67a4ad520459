/** Times in milliseconds. */
export interface PollTiming {
  /** The timeout, counted from the first attempt. */
  maxTime: number;
  /** The delay between two attempts. */
  interval: number;
  /** The minimum number of attempts, even if slow responses exceed `maxTime`. */
  minRetries?: number;
  /** The delay before the first attempt. */
  initialDelay?: number;
}

const delay = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/**
 * Calls `fetchResult` repeatedly until it returns a value. Resolves to undefined after the timeout,
 * or if the signal is aborted. Ignores failed attempts, but rejects if the last one fails.
 */
export async function poll<Result>(
  fetchResult: () => Promise<Result | undefined>,
  signal: AbortSignal,
  { maxTime, interval, minRetries = 3, initialDelay = 0 }: PollTiming,
): Promise<Result | undefined> {
  if (initialDelay > 0) await delay(initialDelay);
  let endsAt = Date.now() + maxTime;
  // Make one more attempt after the timeout, because the result may have arrived during the last
  // delay.
  let isLastAttempt = false;

  for (let attempts = 1; !signal.aborted; attempts += 1) {
    try {
      const result = await fetchResult();
      if (result || isLastAttempt) return result;
    } catch (error) {
      if (isLastAttempt) throw error;
    }
    const delayStartedAt = Date.now();
    await delay(interval);
    // Count each delay as `interval`, even if the clock has advanced much further. Phones suspend
    // apps in the background, and the user may change the clock.
    endsAt += Date.now() - delayStartedAt - interval;
    isLastAttempt = Date.now() >= endsAt && attempts >= minRetries;
  }
  return undefined;
}
