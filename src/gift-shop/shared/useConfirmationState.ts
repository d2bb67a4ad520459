import { useRef, useState } from 'react';

/**
 * Controls a question to the user. Only the first answer counts, even if the user presses a button
 * twice.
 */
export function useConfirmationState() {
  // Use a ref to detect a second press, because the state only changes with the next render.
  const isUnanswered = useRef(false);
  const [isOpen, setIsOpen] = useState(false);
  return {
    isOpen,
    ask(): void {
      isUnanswered.current = true;
      setIsOpen(true);
    },
    /**
     * Closes the question. Returns true for the first answer, and false for all further answers.
     */
    answer(): boolean {
      const isFirstAnswer = isUnanswered.current;
      isUnanswered.current = false;
      setIsOpen(false);
      return isFirstAnswer;
    },
  };
}
