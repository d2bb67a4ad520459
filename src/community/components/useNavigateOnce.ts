import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';

/**
 * Prevents a double press from opening two screens. Returns a function that calls the given
 * callback, which opens another screen. It ignores further calls until this screen has focus again.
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
