import { useSyncExternalStore } from 'react';

const viewport = window.visualViewport;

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
 * The height is measured only after viewport events. Measuring in each render would force the
 * browser to lay out the page.
 */
let keyboardHeight = 0;
const listeners = new Set<() => void>();

function updateKeyboardHeight(): void {
  keyboardHeight = measureKeyboardHeight();
  listeners.forEach((listener) => listener());
}
// These listeners stay for good, so that the height is also correct for a view that mounts later.
viewport?.addEventListener('resize', updateKeyboardHeight);
viewport?.addEventListener('scroll', updateKeyboardHeight);

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

const getKeyboardHeight = () => keyboardHeight;

/**
 * Returns a style that keeps the bottom of a view above the keyboard. `freeSpaceBelow` is the space
 * below the view that the keyboard may cover, in points.
 */
export function useKeyboardPadding(freeSpaceBelow = 0) {
  const height = useSyncExternalStore(subscribe, getKeyboardHeight);
  return { paddingBottom: Math.max(0, height - freeSpaceBelow) };
}
