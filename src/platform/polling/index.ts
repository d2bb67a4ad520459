/** All times are in milliseconds. */
export interface PollTiming {
  /** The timeout, counted from the first attempt. */
  maxTime: number;
  /** The delay between the end of an attempt and the start of the next attempt. */
  interval: number;
  /** The minimum number of retries before `poll` gives up, even if `maxTime` has already passed. */
  minRetries?: number;
  initialDelay?: number;
}

export type PollOutcome<Result> =
  { kind: 'finished'; result: Result } | { kind: 'timedOut' } | { kind: 'aborted' };

const delay = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/**
 * Calls `fetchResult` repeatedly until it resolves to a value other than undefined. Ignores
 * rejections, so `fetchResult` must resolve to a value even if there will never be a result. After
 * the timeout, makes a final attempt, and rejects if that fails.
 */
export async function poll<Result>(
  fetchResult: () => Promise<Result | undefined>,
  signal: AbortSignal,
  { maxTime, interval, minRetries = 3, initialDelay = 0 }: PollTiming,
): Promise<PollOutcome<Result>> {
  if (initialDelay > 0) await delay(initialDelay);
  let elapsedMs = 0;
  for (let attempts = 0; elapsedMs < maxTime || attempts < minRetries; attempts += 1) {
    if (signal.aborted) return { kind: 'aborted' };
    const startedAt = performance.now();
    const result = await fetchResult().catch(() => undefined);
    if (signal.aborted) return { kind: 'aborted' };
    if (result !== undefined) return { kind: 'finished', result };
    // Add `interval` instead of the measured delay. If the phone suspends the app, the delay takes
    // much longer, and the polling would end too early.
    elapsedMs += performance.now() - startedAt + interval;
    await delay(interval);
  }
  if (signal.aborted) return { kind: 'aborted' };
  // Fetch once more, because the result may have become available during the last delay, or while
  // the phone had suspended the app.
  try {
    const result = await fetchResult();
    if (signal.aborted) return { kind: 'aborted' };
    return result === undefined ? { kind: 'timedOut' } : { kind: 'finished', result };
  } catch (error) {
    if (signal.aborted) return { kind: 'aborted' };
    throw error;
  }
}
