/**
 * Whether another dialog covers the overlay. Each dialog covers those that come before it in the
 * document. Only for browsers.
 */
export const isCoveredByDialog = (overlay: HTMLElement): boolean =>
  Array.from(document.querySelectorAll('[aria-modal="true"]')).some(
    (dialog) =>
      dialog !== overlay &&
      !dialog.contains(overlay) &&
      overlay.compareDocumentPosition(dialog) & Node.DOCUMENT_POSITION_FOLLOWING,
  );
