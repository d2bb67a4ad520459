import { useRef } from 'react';

const MAX_PRESS_INTERVAL_MS = 3000;

/** Returns a press handler that calls `onComplete` after the given number of quick presses. */
export function useQuickPresses(requiredCount: number, onComplete: () => void): () => void {
  const presses = useRef({ count: 0, last: 0 });
  return () => {
    const now = Date.now();
    const { count, last } = presses.current;
    const next = now - last < MAX_PRESS_INTERVAL_MS ? count + 1 : 1;
    presses.current = { count: next % requiredCount, last: now };
    if (next === requiredCount) onComplete();
  };
}
