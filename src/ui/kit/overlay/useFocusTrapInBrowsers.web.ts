import { useEffect, useState, type RefObject } from 'react';
import type { View } from 'react-native';
import { isDisplayed } from '../isDisplayed';
import { isCoveredByDialog } from './isCoveredByDialog';

const FOCUSABLE_SELECTOR =
  ':is(a[href], button, input, textarea, [tabindex]):not(:disabled, [tabindex="-1"])';

/**
 * Keeps the Tab key within the overlay: Tab moves from the last control to the first, and Shift+Tab
 * from the first to the last.
 */
function trapTabKey(event: KeyboardEvent, overlay: HTMLElement): void {
  if (event.key !== 'Tab' || isCoveredByDialog(overlay)) return;
  const focused = document.activeElement;
  // If the focused control disappears or is disabled, browsers move the focus to `body`.
  const isFocusLost = focused === document.body;
  if (!isFocusLost && !overlay.contains(focused)) return;

  const controls = Array.from(overlay.querySelectorAll<HTMLElement>(FOCUSABLE_SELECTOR));
  const visibleControls = controls.filter(isDisplayed);
  const first = visibleControls[0];
  const last = visibleControls.at(-1);
  const isAtStart = focused === first || focused === overlay;
  const isAtEnd = focused === last || !last;
  const wouldLeave = isFocusLost || (event.shiftKey ? isAtStart : isAtEnd);
  if (!wouldLeave) return;
  (event.shiftKey ? last : first)?.focus();
  // If another page covers the overlay, the overlay's controls cannot get the focus. Let the
  // browser handle the Tab key then.
  if (overlay.contains(document.activeElement)) event.preventDefault();
}

/**
 * Moves the keyboard focus into a view and keeps it there. On unmount, returns the focus to the
 * control that had it before. The view needs a `tabIndex`, so that it can receive the focus.
 */
export function useFocusTrapInBrowsers(scope: RefObject<View | null>) {
  // The control that was focused before the overlay opened. Read it during the first render, before
  // a field with `autoFocus` takes the focus.
  const [opener] = useState(() => document.activeElement as HTMLElement | null);

  useEffect(() => {
    // On the web, refs contain DOM elements.
    const overlay = scope.current as unknown as HTMLElement;
    if (!overlay.contains(document.activeElement)) overlay.focus({ preventScroll: true });
    const handleKey = (event: KeyboardEvent) => trapTabKey(event, overlay);
    document.addEventListener('keydown', handleKey);
    return () => {
      document.removeEventListener('keydown', handleKey);
      const focused = document.activeElement;
      if (focused === document.body || overlay.contains(focused)) {
        opener?.focus({ preventScroll: true });
      }
    };
  }, [scope, opener]);
}
