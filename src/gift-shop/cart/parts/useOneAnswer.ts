import { useRef, useState } from 'react';

/** A question that takes one answer, however fast its buttons are pressed. */
export function useOneAnswer() {
  const isAsked = useRef(false);
  const [isOpen, setIsOpen] = useState(false);
  return {
    isOpen,
    ask(): void {
      isAsked.current = true;
      setIsOpen(true);
    },
    /** Closes the question. Only the first answer counts. */
    answer(): boolean {
      const counts = isAsked.current;
      isAsked.current = false;
      setIsOpen(false);
      return counts;
    },
  };
}
