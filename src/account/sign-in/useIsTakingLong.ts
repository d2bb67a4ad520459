import { useEffect, useState } from 'react';

const SLOW_THRESHOLD_MS = 6000;

/** Whether an action has been running for more than 6 seconds. */
export function useIsTakingLong(isRunning: boolean): boolean {
  const [isSlow, setIsSlow] = useState(false);
  useEffect(() => {
    if (!isRunning) return undefined;
    const timer = setTimeout(() => setIsSlow(true), SLOW_THRESHOLD_MS);
    return () => {
      clearTimeout(timer);
      setIsSlow(false);
    };
  }, [isRunning]);
  return isSlow;
}
