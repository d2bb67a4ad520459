/**
 * Limits how often a function runs. The first call runs the function immediately and starts an
 * interval. If there are more calls during the interval, only the last one runs the function, at
 * the end of the interval.
 */
export function throttle<Args extends unknown[]>(run: (...args: Args) => void, intervalMs: number) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let pendingArgs: Args | undefined;

  const startInterval = () => {
    timer = setTimeout(() => {
      timer = undefined;
      if (!pendingArgs) return;
      run(...pendingArgs);
      pendingArgs = undefined;
      startInterval();
    }, intervalMs);
  };

  return {
    call(...args: Args): void {
      if (timer) {
        pendingArgs = args;
        return;
      }
      run(...args);
      startInterval();
    },
    /** Discards the delayed call and ends the interval. */
    cancel(): void {
      clearTimeout(timer);
      timer = undefined;
      pendingArgs = undefined;
    },
  };
}
