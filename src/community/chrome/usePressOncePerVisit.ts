import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';

/** Leads to another screen once, until the user has come back from there. */
export function usePressOncePerVisit(): (leave: () => void) => void {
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
