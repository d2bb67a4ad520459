import { useCallback, useEffect, useRef } from 'react';

/**
 * Returns a function that checks whether the component is still mounted. Call it after an `await`,
 * before changing the screen.
 */
export function useIsMounted(): () => boolean {
  const isMounted = useRef(true);
  useEffect(() => {
    // Set this again, because React may rerun the effect after its cleanup.
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);
  return useCallback(() => isMounted.current, []);
}
