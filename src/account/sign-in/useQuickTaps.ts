import { useRef } from 'react';

const LONGEST_PAUSE_MS = 3000;

/** Hears so many taps in a row, with no long pause between two of them. */
export function useQuickTaps(wanted: number, onTapped: () => void): () => void {
  const taps = useRef({ count: 0, last: 0 });
  return () => {
    const now = Date.now();
    const { count, last } = taps.current;
    const next = now - last < LONGEST_PAUSE_MS ? count + 1 : 1;
    taps.current = { count: next % wanted, last: now };
    if (next === wanted) onTapped();
  };
}
