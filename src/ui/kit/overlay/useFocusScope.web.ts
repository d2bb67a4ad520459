import { useEffect, useState, type RefObject } from 'react';
import type { View } from 'react-native';

const FOCUSABLE =
  ':is(a[href], button, input, textarea, [tabindex]):not(:disabled, [tabindex="-1"])';

/** Tab goes round within the element. */
function keepInside(this: HTMLElement, event: KeyboardEvent) {
  if (event.key !== 'Tab') return;
  const stops = Array.from(this.querySelectorAll<HTMLElement>(FOCUSABLE));
  const [first, last] = [stops[0], stops.at(-1)];
  const focused = document.activeElement;
  const leaves = event.shiftKey
    ? focused === first || focused === this
    : focused === last || stops.length === 0;
  if (!leaves) return;
  event.preventDefault();
  (event.shiftKey ? last : first)?.focus();
}

/** Moves the keyboard's focus into the scope, keeps it there, and gives it back at the end. */
export function useFocusScope(scope: RefObject<View | null>) {
  // Read before a field within takes the focus for itself.
  const [opener] = useState(() => document.activeElement as HTMLElement | null);

  useEffect(() => {
    const element = scope.current as unknown as HTMLElement;
    if (!element.contains(document.activeElement)) element.focus({ preventScroll: true });
    element.addEventListener('keydown', keepInside);
    return () => {
      element.removeEventListener('keydown', keepInside);
      const focused = document.activeElement;
      if (focused === document.body || element.contains(focused)) {
        opener?.focus({ preventScroll: true });
      }
    };
  }, [scope, opener]);
}
