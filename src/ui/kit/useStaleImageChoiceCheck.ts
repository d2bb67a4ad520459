import { useRef } from 'react';

interface ImageChoice {
  /**
   * Call this just before the screen shows the choice. Returns false if the screen already shows a
   * later choice, which must stay.
   */
  startShowing: () => boolean;
}

/**
 * Prevents an image that takes long to copy from replacing a later choice of the user. Call the
 * returned function whenever the user chooses or removes an image, before the first `await`.
 */
export function useStaleImageChoiceCheck(): () => ImageChoice {
  const lastChoiceNumber = useRef(0);
  const shownChoiceNumber = useRef(0);

  return () => {
    lastChoiceNumber.current += 1;
    const choiceNumber = lastChoiceNumber.current;
    return {
      startShowing() {
        if (choiceNumber < shownChoiceNumber.current) return false;
        shownChoiceNumber.current = choiceNumber;
        return true;
      },
    };
  };
}
