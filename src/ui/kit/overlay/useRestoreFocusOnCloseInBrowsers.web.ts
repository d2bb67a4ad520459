import { useEffect, useState } from 'react';

/**
 * When a modal closes, moves the focus back to the control that opened the modal. React Native Web
 * also does this, but has two bugs:
 * - It sets the control's `tabindex`, so that the Tab key skips the control from then on.
 * - If a field in the modal has `autoFocus`, the control does not get the focus back.
 */
export function useRestoreFocusOnCloseInBrowsers(): void {
  // The control that opened the modal. Read during the first render, before anything in the modal
  // takes the focus.
  const [focusedBefore] = useState(() => document.activeElement as HTMLElement | null);
  useEffect(() => {
    // React Native Web's modal focuses this element again when the modal closes. This is wrong if a
    // field in the modal has `autoFocus`, because the element is then this field.
    const rememberedByModal = document.activeElement as HTMLElement | null;
    // The control that opened the modal may no longer exist, for example if it was in a menu that
    // has closed since. In that case, use the element that React Native Web's modal remembers.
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
