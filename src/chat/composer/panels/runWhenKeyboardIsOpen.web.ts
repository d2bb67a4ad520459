/**
 * Calls `callback` immediately. Unlike in native apps, the keyboard does not open in front of the
 * composer's panel, so `callback` can close the panel without waiting.
 */
export function runWhenKeyboardIsOpen(callback: () => void): () => void {
  callback();
  return () => undefined;
}
