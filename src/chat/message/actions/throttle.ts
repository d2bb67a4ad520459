/**
 * Returns a `call` that runs the function at once, and then at most once per interval. Of the calls
 * during an interval, only the last one runs, at its end.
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
    /** Discards the pending call, and ends the interval. */
    cancel(): void {
      clearTimeout(timer);
      timer = undefined;
      pendingArgs = undefined;
    },
  };
}
