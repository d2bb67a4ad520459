import { useRef } from 'react';

interface RecordedChoice {
  /** Whether a later choice is already shown. If so, discard this one. */
  isOutdated: () => boolean;
  /** Makes all earlier choices outdated. Call this when the choice replaces the shown one. */
  markAsShown: () => void;
}

/**
 * Prevents an earlier choice of the user from replacing a later one. For example, a large photo may
 * take longer to copy than a small photo that was chosen after it.
 *
 * Returns a function that records a choice. Call it as soon as the user has chosen something, before
 * the first `await`.
 */
export function useChoiceRecorder(): () => RecordedChoice {
  const lastChoiceNumber = useRef(0);
  const shownChoiceNumber = useRef(0);

  return () => {
    lastChoiceNumber.current += 1;
    const choiceNumber = lastChoiceNumber.current;
    return {
      isOutdated: () => choiceNumber < shownChoiceNumber.current,
      markAsShown: () => {
        shownChoiceNumber.current = choiceNumber;
      },
    };
  };
}
