import { useState } from 'react';
import { afterModal } from '../overlay/afterModal';

/**
 * State of a menu in a modal. `choose` closes the modal, and then runs the chosen item's action, which
 * may open another modal.
 */
export function useChoice(onClose: () => void) {
  const [visible, setIsVisible] = useState(true);
  const choose = (runAction: () => void) => {
    // Ignore a second press while the modal closes.
    if (!visible) return;
    afterModal(() => {
      onClose();
      runAction();
    });
    setIsVisible(false);
  };
  return { visible, choose };
}
