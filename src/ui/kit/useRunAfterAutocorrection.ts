import { useLayoutEffect, useRef } from 'react';
import { textComposition } from '@/platform/text-composition';

/**
 * Returns an event handler that waits until the keyboard has autocorrected the last word, and then
 * calls `action`. The autocorrection changes the form's text, so the handler calls the latest
 * `action`, even if the component has unmounted by then.
 */
export function useRunAfterAutocorrection<Event extends unknown[]>(
  action?: (...event: Event) => void,
): (...event: Event) => void {
  const latestAction = useRef(action);
  useLayoutEffect(() => {
    latestAction.current = action;
  });
  return (...event) => textComposition.finishWord(() => latestAction.current?.(...event));
}
