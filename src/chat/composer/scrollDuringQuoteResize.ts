/** How long the composer takes to grow or shrink when a quote is added or removed. */
const QUOTE_RESIZE_MS = 320;

/** Scrolls to the end in the next frame, and again when the composer has reached its new height. */
export function scrollDuringQuoteResize(scrollToEnd: () => void): void {
  requestAnimationFrame(() => scrollToEnd());
  setTimeout(() => scrollToEnd(), QUOTE_RESIZE_MS);
}
