import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';

/** If the other screen has not appeared after this time, the user can press again. */
const IGNORE_FURTHER_PRESSES_FOR_MS = 600;

/**
 * Prevents a double press from opening two screens. The returned function calls `openScreen`, and
 * then ignores further calls for a short time. This time ends early if the user comes back to this
 * screen.
 */
export function useOpenScreenOnce(): (openScreen: () => void) => void {
  /**
   * The time until which further presses are ignored, so that a double press does not open two
   * screens. Measured with `performance.now()`.
   */
  const ignoredUntil = useRef(0);
  useFocusEffect(
    useCallback(() => {
      ignoredUntil.current = 0;
    }, []),
  );
  return (openScreen) => {
    const now = performance.now();
    if (now < ignoredUntil.current) return;
    ignoredUntil.current = now + IGNORE_FURTHER_PRESSES_FOR_MS;
    openScreen();
  };
}
