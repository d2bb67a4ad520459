import { useState } from 'react';
import { runAfterModal } from '../overlay/runAfterModal';

/**
 * State of a menu in a modal. `choose` closes the modal, and then runs the chosen item's action,
 * which may open another modal.
 */
export function useMenuChoice(onClose: () => void) {
  const [visible, setVisible] = useState(true);
  const choose = (runAction: () => void) => {
    // While the modal closes, it still receives presses.
    if (!visible) return;
    runAfterModal(() => {
      onClose();
      runAction();
    });
    setVisible(false);
  };
  return { visible, choose };
}
