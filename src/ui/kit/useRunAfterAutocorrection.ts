import { useLayoutEffect, useRef } from 'react';
import { imeCompositionHandler } from '@/platform/text-composition';

/**
 * Returns an event handler that lets the keyboard autocorrect the last word first. Then calls the
 * latest `action`, because the earlier one would use the uncorrected text.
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
