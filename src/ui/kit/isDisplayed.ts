/**
 * Whether an element is on the page, and neither the element nor an ancestor has `display: none`.
 * Only for browsers. Does not use `checkVisibility`, because Safari 16 lacks this function.
 */
export const isDisplayed = (element: Element): boolean => element.getClientRects().length > 0;
