import { useLayoutEffect, useRef } from 'react';
import { typing } from '@/platform/typing';

/**
 * What a press does with the text of a field, once the keyboard has finished that text: the newest
 * of the given functions, which knows all of it. It runs even if its screen goes meanwhile.
 */
export function useWhenWritten<Event extends unknown[]>(
  action?: (...event: Event) => void,
): (...event: Event) => void {
  const newest = useRef(action);
  useLayoutEffect(() => {
    newest.current = action;
  });
  return (...event) => typing.finishWord(() => newest.current?.(...event));
}
