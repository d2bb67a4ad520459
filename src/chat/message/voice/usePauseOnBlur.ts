import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';

/** Calls `pause` when the screen loses the focus, for example because another screen covers it. */
export function usePauseOnBlur(pause: () => void): void {
  // `useFocusEffect` calls the returned function when the focus is lost.
  useFocusEffect(useCallback(() => pause, [pause]));
}
