import { useRef } from 'react';

const PAUSE_MS = 500;

/** Lets one press through and ignores those that follow within half a second. */
export function usePressGuard<Event extends unknown[]>(
  onPress?: (...event: Event) => void,
): (...event: Event) => void {
  const lastPress = useRef(-Infinity);
  return (...event) => {
    const now = performance.now();
    if (now - lastPress.current < PAUSE_MS) return;
    lastPress.current = now;
    onPress?.(...event);
  };
}
