/**
 * Whether an element is on the page, and neither it nor a parent has `display: none`. Only for
 * browsers. Safari 16 lacks `checkVisibility`, which would do the same.
 */
export const isDisplayed = (element: Element): boolean => element.getClientRects().length > 0;
