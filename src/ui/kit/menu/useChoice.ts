import { useState } from 'react';
import { afterModal } from '../overlay/afterModal';

/** Closes a menu's modal first, and then does what the chosen entry says. */
export function useChoice(onClose: () => void) {
  const [visible, setIsVisible] = useState(true);
  const choose = (act: () => void) => {
    afterModal(() => {
      onClose();
      act();
    });
    setIsVisible(false);
  };
  return { visible, choose };
}
