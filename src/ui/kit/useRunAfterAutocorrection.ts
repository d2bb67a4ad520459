import { useLayoutEffect, useRef } from 'react';
import { imeCompositionHandler } from '@/platform/text-composition';

/**
 * Returns an event handler that first lets the keyboard autocorrect the last word, and then calls
 * `action`. Calls the `action` of the latest render, because older ones contain the uncorrected
 * text.
 */
export function useRunAfterAutocorrection<Event extends unknown[]>(
  action?: (...event: Event) => void,
): (...event: Event) => void {
  const latestAction = useRef(action);
  useLayoutEffect(() => {
    latestAction.current = action;
  });
  return (...event) => imeCompositionHandler.finishWord(() => latestAction.current?.(...event));
}
