import { useEffect, useState } from 'react';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';

/**
 * Runs the first call immediately. Of the calls during the following interval, runs only the last
 * one, when the interval ends.
 */
export function throttle<Args extends unknown[]>(run: (...args: Args) => void, intervalMs: number) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let pendingArgs: Args | undefined;

  const startInterval = () => {
    timer = setTimeout(() => {
      timer = undefined;
      if (!pendingArgs) return;
      const args = pendingArgs;
      pendingArgs = undefined;
      startInterval();
      run(...args);
    }, intervalMs);
  };

  return {
    call: (...args: Args): void => {
      if (timer) {
        pendingArgs = args;
        return;
      }
      startInterval();
      run(...args);
    },
    /** Discards the delayed call and ends the interval. */
    cancel(): void {
      clearTimeout(timer);
      timer = undefined;
      pendingArgs = undefined;
    },
  };
}

/**
 * Returns a throttled version of `run`, which stays the same between renders. Discards a delayed
 * call when the component unmounts.
 */
export function useThrottledCallback<Args extends unknown[]>(
  run: (...args: Args) => void,
  intervalMs: number,
): (...args: Args) => void {
  const latest = useStableCallbacks({ run });
  const [throttled] = useState(() => throttle(latest.run, intervalMs));
  useEffect(() => () => throttled.cancel(), [throttled]);
  return throttled.call;
}
