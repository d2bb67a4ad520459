import { useCallback, useEffect, useRef } from 'react';

/**
 * The same function in every drawing, which does what the newest one would. What gets it need not
 * be drawn again for each letter that is typed elsewhere.
 */
export function useSteadyCallback(callback: () => void): () => void {
  const latest = useRef(callback);
  useEffect(() => {
    latest.current = callback;
  });
  return useCallback(() => latest.current(), []);
}
