/**
 * Calls `callback` immediately. In browsers, the keyboard never covers the composer's panel, so the
 * panel can close without waiting for the keyboard.
 */
export function runWhenKeyboardIsOpen(callback: () => void): () => void {
  callback();
  return () => undefined;
}
