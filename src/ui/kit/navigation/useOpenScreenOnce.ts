import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';

/** If the other screen has not appeared after this time, the user can press again. */
const RETRY_DELAY_MS = 600;

/**
 * Returns a function that opens another screen with the given callback. Further calls are ignored
 * until the user returns to this screen, or until `RETRY_DELAY_MS` has passed, so that a double
 * press does not open two screens.
 */
export function useOpenScreenOnce(): (openScreen: () => void) => void {
  const isOpening = useRef(false);
  useFocusEffect(
    useCallback(() => {
      isOpening.current = false;
    }, []),
  );
  return (openScreen) => {
    if (isOpening.current) return;
    isOpening.current = true;
    setTimeout(() => {
      isOpening.current = false;
    }, RETRY_DELAY_MS);
    openScreen();
  };
}
