import { useState } from 'react';
import { afterModal } from '../overlay/afterModal';

/** Closes a menu's modal first, and then does what the chosen entry says. */
export function useChoice(onClose: () => void) {
  const [visible, setIsVisible] = useState(true);
  const choose = (act: () => void) => {
    // A second press may still meet the menu on its way out.
    if (!visible) return;
    afterModal(() => {
      onClose();
      act();
    });
    setIsVisible(false);
  };
  return { visible, choose };
}
