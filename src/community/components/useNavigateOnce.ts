import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';

/**
 * Prevents a double press from opening two screens. The returned function runs a callback that
 * opens a screen, and then ignores further calls until the user comes back.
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
