import { useEffect, useState } from 'react';

/**
 * Works around two faults of React Native Web's modal, which returns the focus to the control that
 * opened the modal:
 * - The modal sets the control's `tabindex`, so that the Tab key skips the control from then on.
 * - If a field in the modal has `autoFocus`, the modal returns the focus to that field instead.
 */
export function useRestoreFocusOnClose(): void {
  // The control that opened the modal. Read during the first render, before anything in the modal
  // takes the focus.
  const [focusedBefore] = useState(() => document.activeElement as HTMLElement | null);
  useEffect(() => {
    // The control to which React Native Web's modal will return the focus.
    const rememberedByModal = document.activeElement as HTMLElement | null;
    // The control that opened the modal may have been in a menu that has closed since. In that
    // case, use the control that the modal remembers.
    const opener = focusedBefore?.isConnected ? focusedBefore : rememberedByModal;
    if (!opener || opener === document.body) return undefined;
    if (!opener.hasAttribute('tabindex')) {
      opener.addEventListener('focus', () => opener.removeAttribute('tabindex'), { once: true });
    }
    return () => {
      const focused = document.activeElement;
      if (focused === document.body || focused === rememberedByModal) {
        opener.focus({ preventScroll: true });
      }
    };
  }, [focusedBefore]);
}
