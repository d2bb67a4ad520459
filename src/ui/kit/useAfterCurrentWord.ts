import { useLayoutEffect, useRef } from 'react';
import { textComposition } from '@/platform/typing';

/**
 * Returns an event handler that lets the keyboard finish the current word before it calls `action`.
 * The finished word changes the form's text, so the handler calls the `action` of the latest
 * render. This works even if the component has unmounted in the meantime.
 */
export function useAfterCurrentWord<Event extends unknown[]>(
  action?: (...event: Event) => void,
): (...event: Event) => void {
  const latestAction = useRef(action);
  useLayoutEffect(() => {
    latestAction.current = action;
  });
  return (...event) => textComposition.finishWord(() => latestAction.current?.(...event));
}
