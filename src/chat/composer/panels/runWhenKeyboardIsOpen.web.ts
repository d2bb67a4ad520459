/** Calls `callback` immediately, because in browsers the keyboard never covers the panel. */
export function runWhenKeyboardIsOpen(callback: () => void): () => void {
  callback();
  return () => undefined;
}
