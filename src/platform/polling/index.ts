/** Times in milliseconds. */
export interface PollTiming {
  /** How long to continue, counted from the first attempt. */
  maxTime: number;
  /** The delay after each attempt. */
  interval: number;
  /** The minimum number of attempts, even if slow responses use up the time. */
  minRetries?: number;
  /** The delay before the first attempt. */
  initialDelay?: number;
}

const delay = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/**
 * Calls `fetchResult` again and again until it returns something. Resolves to undefined after the
 * timeout, or if the signal is aborted. Failed attempts are repeated; only if the last one fails, its
 * error is thrown.
 */
export async function poll<Result>(
  fetchResult: () => Promise<Result | undefined>,
  signal: AbortSignal,
  { maxTime, interval, minRetries = 3, initialDelay = 0 }: PollTiming,
): Promise<Result | undefined> {
  if (initialDelay > 0) await delay(initialDelay);
  let endsAt = Date.now() + maxTime;
  // Once the time is over, one more attempt finds what has arrived during the last delay.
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
    // Count each delay as `interval`, however much the clock has advanced. Phones suspend apps in the
    // background, and the clock may be changed.
    endsAt += Date.now() - delayStartedAt - interval;
    isLastAttempt = Date.now() >= endsAt && attempts >= minRetries;
  }
  return undefined;
}
