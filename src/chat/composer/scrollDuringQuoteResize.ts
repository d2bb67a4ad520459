/** How long the composer takes to grow or shrink when a quote is added or removed. */
const QUOTE_RESIZE_MS = 320;

/** Scrolls to the end twice: immediately, and after a quote has changed the composer's height. */
export function scrollDuringQuoteResize(scrollToEnd: () => void): void {
  requestAnimationFrame(() => scrollToEnd());
  setTimeout(() => scrollToEnd(), QUOTE_RESIZE_MS);
}
