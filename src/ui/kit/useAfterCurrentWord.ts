import { useLayoutEffect, useRef } from 'react';
import { typing } from '@/platform/typing';

/**
 * Returns a handler that first lets the keyboard finish the current word, and then calls `action`.
 * By that time, the form has rendered with the final text. So the handler calls the latest version
 * of `action`, even if the component has unmounted in the meantime.
 */
export function useAfterCurrentWord<Event extends unknown[]>(
  action?: (...event: Event) => void,
): (...event: Event) => void {
  const latestAction = useRef(action);
  useLayoutEffect(() => {
    latestAction.current = action;
  });
  return (...event) => typing.finishWord(() => latestAction.current?.(...event));
}
