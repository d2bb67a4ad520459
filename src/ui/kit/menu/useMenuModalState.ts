import { useState } from 'react';
import { runAfterModalCloses } from '../overlay/runAfterModalCloses';

/**
 * State of a menu in a modal. `choose` closes the modal and then runs the action of the chosen
 * item, so that the action can open another modal.
 */
export function useMenuModalState(onClose: () => void) {
  const [visible, setVisible] = useState(true);
  const choose = (runAction: () => void) => {
    // While the modal closes, it still receives presses. Ignore them.
    if (!visible) return;
    runAfterModalCloses(() => {
      onClose();
      runAction();
    });
    setVisible(false);
  };
  return { visible, choose };
}
