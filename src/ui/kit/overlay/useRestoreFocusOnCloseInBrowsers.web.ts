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
    // React Native Web's modal remembers the element that has the focus now, and focuses it again
    // when the modal closes. Usually, this element is the control that opened the modal. But if a
    // field in the modal has `autoFocus`, this field already has the focus.
    const rememberedByModal = document.activeElement as HTMLElement | null;
    // The control that opened the modal may no longer exist, for example if it was in a menu that
    // has closed since. In that case, use the same element as React Native Web's modal.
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
