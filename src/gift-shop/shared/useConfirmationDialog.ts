import { useRef, useState } from 'react';

/** Returns the state of a confirmation dialog. `ask` opens the dialog, and `answer` closes it. */
export function useConfirmationDialog() {
  // Use a ref, because the user may press a second button before the next render, while `isOpen` is
  // still true.
  const isUnanswered = useRef(false);
  const [isOpen, setIsOpen] = useState(false);
  return {
    isOpen,
    ask(): void {
      isUnanswered.current = true;
      setIsOpen(true);
    },
    /**
     * Closes the dialog. Returns false if the user has already answered, so that only the first of
     * two quick presses counts.
     */
    answer(): boolean {
      const isFirstAnswer = isUnanswered.current;
      isUnanswered.current = false;
      setIsOpen(false);
      return isFirstAnswer;
    },
  };
}
