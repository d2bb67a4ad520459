import { useEffect, useState } from 'react';

/**
 * Returns the focus to the control that opened a modal, when the modal closes. React Native Web's
 * modal does the same, but with two faults:
 * - The modal sets the control's `tabindex`, so that the Tab key skips the control from then on.
 * - If a field in the modal has `autoFocus`, the control does not get the focus.
 */
export function useRestoreFocusOnCloseInBrowsers(): void {
  // The control that opened the modal. Read during the first render, before anything in the modal
  // takes the focus.
  const [focusedBefore] = useState(() => document.activeElement as HTMLElement | null);
  useEffect(() => {
    // React Native Web's modal remembers the control that has the focus now, and returns the focus
    // to this control when the modal closes. The control can be a field in the modal, if that field
    // has already taken the focus from the control that opened the modal.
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
