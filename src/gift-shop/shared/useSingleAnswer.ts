import { useRef, useState } from 'react';

/** The state of a question that accepts only one answer, even if its buttons are pressed twice. */
export function useSingleAnswer() {
  // A ref changes immediately, while the state changes only with the next render.
  const isUnanswered = useRef(false);
  const [isOpen, setIsOpen] = useState(false);
  return {
    isOpen,
    ask(): void {
      isUnanswered.current = true;
      setIsOpen(true);
    },
    /** Closes the question. Returns whether this is the first answer. */
    answer(): boolean {
      const isFirstAnswer = isUnanswered.current;
      isUnanswered.current = false;
      setIsOpen(false);
      return isFirstAnswer;
    },
  };
}
