import { useRef } from 'react';

interface OutdatedChoiceCheck {
  /**
   * Whether the screen already shows a later choice of the user. If so, ignore this choice, because
   * it would replace the later one.
   */
  isOutdated: () => boolean;
  /**
   * Call this when the screen shows this choice. All choices that the user made before this one are
   * then outdated, so that they cannot replace it.
   */
  markAsShown: () => void;
}

/**
 * Prevents an image that takes long to copy from replacing a later choice of the user. Call the
 * returned function whenever the user chooses or removes an image, before the first `await`.
 */
export function useStaleImageChoiceCheck(): () => OutdatedChoiceCheck {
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
