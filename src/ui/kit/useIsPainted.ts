import { useEffect, useState } from 'react';

/** Turns true once what was drawn first, or first since it `isShown`, is on the screen. */
export function useIsPainted(isShown = true): boolean {
  const [isPainted, setIsPainted] = useState(false);
  useEffect(() => {
    if (!isShown) return undefined;
    // The frame is there by the time the timer fires.
    const frame = requestAnimationFrame(() => setTimeout(() => setIsPainted(true)));
    return () => cancelAnimationFrame(frame);
  }, [isShown]);
  return isPainted;
}
