import { useSyncExternalStore } from 'react';

const viewport = typeof window === 'undefined' ? null : window.visualViewport;

let height = 0;

/** A phone's keyboard lies over the page and only makes the visible part of it smaller. */
function measure() {
  // While the page is zoomed in, the visible part is smaller without a keyboard.
  if (!viewport || viewport.scale > 1) return 0;
  return Math.max(0, Math.round(window.innerHeight - viewport.height - viewport.offsetTop));
}

/** Measured only when it may have changed, since the page must be laid out for that. */
function subscribe(listener: () => void) {
  const update = () => {
    height = measure();
    listener();
  };
  viewport?.addEventListener('resize', update);
  viewport?.addEventListener('scroll', update);
  return () => {
    viewport?.removeEventListener('resize', update);
    viewport?.removeEventListener('scroll', update);
  };
}

const getHeight = () => height;

/**
 * A style that keeps the bottom of a view above the keyboard. What the view leaves free at the
 * bottom of the screen anyway need not be added.
 */
export const useKeyboardSpace = (alreadyFree = 0) => ({
  paddingBottom: Math.max(0, useSyncExternalStore(subscribe, getHeight) - alreadyFree),
});
