import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';

/** If the other screen has not appeared after this time, the user can press again. */
const RETRY_DELAY_MS = 600;

/**
 * Prevents a double press from opening two screens. The returned function calls `openScreen`, and
 * then ignores further calls until the user comes back to this screen or `RETRY_DELAY_MS` has
 * passed.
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
