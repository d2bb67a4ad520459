import { useSyncExternalStore } from 'react';

const viewport = typeof window === 'undefined' ? null : window.visualViewport;

/** The height of the on-screen keyboard at the last event of the viewport. */
let keyboardHeight = 0;

/**
 * Returns the height of the keyboard. In browsers, the keyboard covers the page and only reduces
 * the visual viewport.
 */
function measureKeyboardHeight() {
  // Return 0 if the page is zoomed: zooming also shrinks the visual viewport, so the keyboard's
  // height is unknown.
  if (!viewport || viewport.scale > 1) return 0;
  return Math.max(0, Math.round(window.innerHeight - viewport.height - viewport.offsetTop));
}

/**
 * Measures the keyboard after each event of the viewport. Do not measure in each render, because
 * that would force the browser to lay out the page.
 */
function subscribe(listener: () => void) {
  const update = () => {
    keyboardHeight = measureKeyboardHeight();
    listener();
  };
  viewport?.addEventListener('resize', update);
  viewport?.addEventListener('scroll', update);
  return () => {
    viewport?.removeEventListener('resize', update);
    viewport?.removeEventListener('scroll', update);
  };
}

const getKeyboardHeight = () => keyboardHeight;

/**
 * Returns a style that keeps the bottom of a view above the keyboard. `freeSpaceBelow` is the space
 * below the view that the keyboard may cover, in points.
 */
export const useKeyboardPadding = (freeSpaceBelow = 0) => ({
  paddingBottom: Math.max(0, useSyncExternalStore(subscribe, getKeyboardHeight) - freeSpaceBelow),
});
