import { useState } from 'react';
import { runAfterModal } from '../overlay/runAfterModal';

/**
 * State of a menu in a modal. `choose` closes the modal, and then runs the chosen item's action, which
 * may open another modal.
 */
export function useMenuChoice(onClose: () => void) {
  const [visible, setIsVisible] = useState(true);
  const choose = (runAction: () => void) => {
    // Ignore a second press while the modal closes.
    if (!visible) return;
    runAfterModal(() => {
      onClose();
      runAction();
    });
    setIsVisible(false);
  };
  return { visible, choose };
}
