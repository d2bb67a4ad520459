/**
 * Returns a timer for retries. `schedule` runs `retry` after a delay, and each further call of
 * `schedule` uses the next delay.
 */
export function createRetryTimer(delaysMs: readonly number[], retry: () => void) {
  let retryCount = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  return {
    /**
     * Schedules a retry after the next delay. After the last delay, does nothing until `reset` is
     * called.
     */
    schedule(): void {
      const delay = delaysMs[retryCount];
      if (delay === undefined) return;
      retryCount += 1;
      clearTimeout(timer);
      timer = setTimeout(retry, delay);
    },
    /** Cancels a scheduled retry. The next retry begins with the first delay again. */
    reset(): void {
      retryCount = 0;
      clearTimeout(timer);
    },
  };
}
