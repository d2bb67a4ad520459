import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';

/**
 * Returns a function that runs the given navigation callback, and ignores further calls until the
 * screen is focused again. Prevents two quick presses from opening two screens.
 */
export function useNavigateOnce(): (leave: () => void) => void {
  const isLocked = useRef(false);
  useFocusEffect(
    useCallback(() => {
      isLocked.current = false;
    }, []),
  );
  return useCallback((leave) => {
    if (isLocked.current) return;
    isLocked.current = true;
    leave();
  }, []);
}
