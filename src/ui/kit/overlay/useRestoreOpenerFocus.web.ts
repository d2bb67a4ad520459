import { useEffect, useState } from 'react';

/**
 * Works around two faults of React Native Web's modal when it returns the focus to the control that
 * opened it:
 *
 * - It sets the control's `tabindex`, so that the Tab key skips the control from then on.
 * - If a field in the modal has `autoFocus`, the modal returns the focus to that field instead.
 */
export function useRestoreOpenerFocus(): void {
  // The control that opened the modal. Read during the first render, before anything in the modal
  // takes the focus.
  const [focusedBefore] = useState(() => document.activeElement as HTMLElement | null);
  useEffect(() => {
    // React Native Web's modal has just stored the focused control, and focuses it again when the
    // modal closes.
    const rememberedByModal = document.activeElement as HTMLElement | null;
    // If the opener was in a menu that has closed since, use the control to which the menu has
    // returned the focus.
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
