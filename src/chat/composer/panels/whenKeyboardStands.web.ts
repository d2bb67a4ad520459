/** A browser's keyboard comes beside the page, not over it. */
export function whenKeyboardStands(go: () => void): () => void {
  go();
  return () => undefined;
}
