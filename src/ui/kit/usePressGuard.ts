import { useRef } from 'react';

const PAUSE_MS = 500;

/**
 * Lets one press through and ignores those that follow within half a second. The finger's own time
 * counts: a phone that still draws the new screen hears of the second press much later.
 */
export function usePressGuard<Event extends unknown[]>(
  onPress?: (...event: Event) => void,
): (...event: Event) => void {
  const lastPress = useRef(-Infinity);
  return (...event) => {
    const [press] = event as { nativeEvent?: { timestamp?: number } }[];
    const now = press?.nativeEvent?.timestamp ?? performance.now();
    // A press without a finger may have another clock.
    if (Math.abs(now - lastPress.current) < PAUSE_MS) return;
    lastPress.current = now;
    onPress?.(...event);
  };
}
