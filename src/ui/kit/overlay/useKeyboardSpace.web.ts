import { useSyncExternalStore } from 'react';

const viewport = typeof window === 'undefined' ? null : window.visualViewport;

function subscribe(listener: () => void) {
  viewport?.addEventListener('resize', listener);
  viewport?.addEventListener('scroll', listener);
  return () => {
    viewport?.removeEventListener('resize', listener);
    viewport?.removeEventListener('scroll', listener);
  };
}

/** A phone's keyboard lies over the page and only makes the visible part of it smaller. */
function keyboardHeight() {
  // While the page is zoomed in, the visible part is smaller without a keyboard.
  if (!viewport || viewport.scale > 1) return 0;
  return Math.max(0, Math.round(window.innerHeight - viewport.height - viewport.offsetTop));
}

/**
 * A style that keeps the bottom of a view above the keyboard. What the view leaves free at the
 * bottom of the screen anyway need not be added.
 */
export const useKeyboardSpace = (alreadyFree = 0) => ({
  paddingBottom: Math.max(0, useSyncExternalStore(subscribe, keyboardHeight) - alreadyFree),
});
