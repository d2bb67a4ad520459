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
     * Closes the dialog. Returns true for the first answer, and false if the user has pressed
     * another button before.
     */
    answer(): boolean {
      const isFirstAnswer = isUnanswered.current;
      isUnanswered.current = false;
      setIsOpen(false);
      return isFirstAnswer;
    },
  };
}
