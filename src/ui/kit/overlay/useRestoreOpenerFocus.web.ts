import { useEffect, useState } from 'react';

/**
 * Works around two faults of React Native Web's modal, which returns the focus to the control that
 * opened the modal:
 * - The modal sets the control's `tabindex`, so that the Tab key skips the control from then on.
 * - If a field in the modal has `autoFocus`, the modal returns the focus to that field instead.
 */
export function useRestoreOpenerFocus(): void {
  // The control that opened the modal. Read during the first render, before anything in the modal
  // takes the focus.
  const [focusedBefore] = useState(() => document.activeElement as HTMLElement | null);
  useEffect(() => {
    // React Native Web's modal has just stored this control, and focuses it when the modal closes.
    const rememberedByModal = document.activeElement as HTMLElement | null;
    // If the control that opened the modal was in a menu that has closed since, use the control
    // that had the focus after that.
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
