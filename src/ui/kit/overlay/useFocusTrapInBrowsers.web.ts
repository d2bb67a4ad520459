import { useEffect, useState, type RefObject } from 'react';
import type { View } from 'react-native';

const FOCUSABLE_SELECTOR =
  ':is(a[href], button, input, textarea, [tabindex]):not(:disabled, [tabindex="-1"])';

/**
 * Keeps the Tab key within the overlay: Tab moves from the last control to the first, and Shift+Tab
 * from the first to the last.
 */
function trapTabKey(event: KeyboardEvent): void {
  if (event.key !== 'Tab') return;
  const overlay = event.currentTarget as HTMLElement;
  const controls = Array.from(overlay.querySelectorAll<HTMLElement>(FOCUSABLE_SELECTOR));
  const first = controls[0];
  const last = controls.at(-1);
  const focused = document.activeElement;
  const wouldLeave = event.shiftKey
    ? focused === first || focused === overlay
    : focused === last || controls.length === 0;
  if (!wouldLeave) return;
  event.preventDefault();
  (event.shiftKey ? last : first)?.focus();
}

/**
 * Moves the keyboard focus into a view and keeps it there. On unmount, returns the focus to the
 * control that had it before.
 */
export function useFocusTrapInBrowsers(scope: RefObject<View | null>) {
  // The control that had the focus before. Read it during the first render, before a field with
  // `autoFocus` takes the focus.
  const [opener] = useState(() => document.activeElement as HTMLElement | null);

  useEffect(() => {
    const element = scope.current as unknown as HTMLElement;
    if (!element.contains(document.activeElement)) element.focus({ preventScroll: true });
    element.addEventListener('keydown', trapTabKey);
    return () => {
      element.removeEventListener('keydown', trapTabKey);
      const focused = document.activeElement;
      if (focused === document.body || element.contains(focused)) {
        opener?.focus({ preventScroll: true });
      }
    };
  }, [scope, opener]);
}
