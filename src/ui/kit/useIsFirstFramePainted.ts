import { useEffect, useState } from 'react';

/**
 * Whether the component has been painted since it was mounted, or since `isShown` was first true.
 */
export function useIsFirstFramePainted(isShown = true): boolean {
  const [isPainted, setIsPainted] = useState(false);
  useEffect(() => {
    if (!isShown) return undefined;
    // The timer fires after the browser or the phone has painted the frame.
    const frame = requestAnimationFrame(() => setTimeout(() => setIsPainted(true)));
    return () => cancelAnimationFrame(frame);
  }, [isShown]);
  return isPainted;
}
