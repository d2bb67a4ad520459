import { useEffect, useState } from 'react';

/**
 * The platform's modal gives the focus back to the button that opened it, and takes that button out
 * of the keyboard's way on the occasion. This puts it back. Where a field in the modal had the focus
 * at once, the modal remembers that one, so the button gets its focus from here.
 */
export function useKeptOpener(): void {
  // Read before anything in the overlay takes the focus.
  const [last] = useState(() => document.activeElement as HTMLElement | null);
  useEffect(() => {
    const remembered = document.activeElement as HTMLElement | null;
    // A menu whose item opened this has gone by now, and has given the focus back itself.
    const opener = last?.isConnected ? last : remembered;
    if (!opener || opener === document.body) return undefined;
    if (!opener.hasAttribute('tabindex')) {
      opener.addEventListener('focus', () => opener.removeAttribute('tabindex'), { once: true });
    }
    return () => {
      const focused = document.activeElement;
      if (focused === document.body || focused === remembered)
        opener.focus({ preventScroll: true });
    };
  }, [last]);
}
