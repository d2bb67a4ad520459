/** Times in milliseconds. */
export interface PollTiming {
  /** How long to go on looking, counted from the first look. */
  maxTime: number;
  /** The pause after each look. */
  interval: number;
  /** The least number of looks, however slow the answers are. */
  minRetries?: number;
  /** The pause before the first look. */
  initialDelay?: number;
}

const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/**
 * Looks until something is there, and gives nothing when the time is up or the signal is aborted.
 * A look that fails is repeated; the last one's failure is the caller's.
 */
export async function poll<Found>(
  look: () => Promise<Found | undefined>,
  signal: AbortSignal,
  { maxTime, interval, minRetries = 3, initialDelay = 0 }: PollTiming,
): Promise<Found | undefined> {
  if (initialDelay > 0) await wait(initialDelay);
  let end = Date.now() + maxTime;
  // What has come during the last wait is not missed.
  let isLastLook = false;

  for (let looks = 1; !signal.aborted; looks++) {
    try {
      const found = await look();
      if (found || isLastLook) return found;
    } catch (error) {
      if (isLastLook) throw error;
    }
    const waitingSince = Date.now();
    await wait(interval);
    // A phone freezes an app that is left, and the clock goes on: nobody has waited meanwhile. And a
    // clock that is put back must not make the wait longer.
    end += Date.now() - waitingSince - interval;
    isLastLook = Date.now() >= end && looks >= minRetries;
  }
  return undefined;
}
