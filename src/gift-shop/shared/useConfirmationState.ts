import { useRef, useState } from 'react';

/**
 * Controls a question to the user. Only the first answer counts, even if the user presses a button
 * twice.
 */
export function useConfirmationState() {
  // A ref, because the state changes only with the next render, which may be after a second press.
  const isUnanswered = useRef(false);
  const [isOpen, setIsOpen] = useState(false);
  return {
    isOpen,
    ask(): void {
      isUnanswered.current = true;
      setIsOpen(true);
    },
    /** Closes the question. Returns true only for the first answer. */
    answer(): boolean {
      const isFirstAnswer = isUnanswered.current;
      isUnanswered.current = false;
      setIsOpen(false);
      return isFirstAnswer;
    },
  };
}
