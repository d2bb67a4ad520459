import { useEffect, useState } from 'react';

/**
 * The platform's modal gives the focus back to the button that opened it, and takes that button out
 * of the keyboard's way on the occasion. This puts it back.
 */
export function useKeptOpener(): void {
  // Read before anything in the overlay takes the focus.
  const [opener] = useState(() => document.activeElement);
  useEffect(() => {
    if (!opener || opener.hasAttribute('tabindex')) return;
    opener.addEventListener('focus', () => opener.removeAttribute('tabindex'), { once: true });
  }, [opener]);
}
