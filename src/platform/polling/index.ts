/** Times in milliseconds. */
export interface PollTiming {
  /** The timeout, counted from the first attempt. */
  maxTime: number;
  /** The delay between two attempts. */
  interval: number;
  /**
   * The minimum number of attempts. Despite its name, this includes the first attempt. The attempts
   * continue after `maxTime` until this number is reached.
   */
  minRetries?: number;
  /** The delay before the first attempt. */
  initialDelay?: number;
}

const delay = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/**
 * Calls `fetchResult` repeatedly until it returns a value other than undefined, null, false, 0 or
 * "". After the timeout, resolves to what the last attempt has returned. If the signal is aborted,
 * resolves to undefined after the current delay or attempt. Ignores failed attempts, but rejects if
 * the last one fails.
 */
export async function poll<Result>(
  fetchResult: () => Promise<Result | undefined>,
  signal: AbortSignal,
  { maxTime, interval, minRetries = 3, initialDelay = 0 }: PollTiming,
): Promise<Result | undefined> {
  if (initialDelay > 0) await delay(initialDelay);
  // Count each delay as `interval` instead of measuring it, because phones suspend apps in the
  // background, and the user may change the clock.
  let elapsedMs = 0;
  // Make one more attempt after the timeout, because the result may have arrived during the last
  // delay.
  let isLastAttempt = false;

  for (let attempts = 1; !signal.aborted; attempts += 1) {
    const startedAt = Date.now();
    try {
      const result = await fetchResult();
      if (result || isLastAttempt) return result;
    } catch (error) {
      if (isLastAttempt) throw error;
    }
    elapsedMs += Date.now() - startedAt + interval;
    await delay(interval);
    isLastAttempt = elapsedMs >= maxTime && attempts >= minRetries;
  }
  return undefined;
}
