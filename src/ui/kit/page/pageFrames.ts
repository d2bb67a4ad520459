/*
 * The navigator wraps each page in an element. All these wrappers are siblings, in the order in
 * which the pages were opened.
 */

/**
 * Returns the wrapper element that the navigator has put around the page. Only these wrappers have
 * siblings, so the function searches upwards from the page for the first element with the given
 * sibling.
 */
function findWrapperWithSibling(
  page: HTMLElement,
  sibling: 'previousElementSibling' | 'nextElementSibling',
): HTMLElement {
  let pageWrapper = page;
  while (pageWrapper.parentElement && !pageWrapper[sibling])
    pageWrapper = pageWrapper.parentElement;
  return pageWrapper;
}

/**
 * Returns the wrapper element of the topmost page. In the document, the wrapper of the page below
 * comes directly before it.
 */
export const findWrapperOfTopmostPage = (page: HTMLElement): HTMLElement =>
  findWrapperWithSibling(page, 'previousElementSibling');

/**
 * Returns the navigator's wrapper element around `page`, which must be covered by another page.
 * Only then does the wrapper have a next sibling, by which this function finds the wrapper.
 */
export const findWrapperOfCoveredPage = (page: HTMLElement): HTMLElement =>
  findWrapperWithSibling(page, 'nextElementSibling');

export interface PageDomElements {
  pageWrapper: HTMLElement;
  page: HTMLElement;
}

/** Returns the page directly below the topmost page, if there is one. */
export function getPageBelow(topmostPageWrapper: Element): PageDomElements | undefined {
  const pageWrapper = topmostPageWrapper.previousElementSibling as HTMLElement | null;
  const page = pageWrapper?.querySelector<HTMLElement>('[data-page]');
  return pageWrapper && page ? { pageWrapper, page } : undefined;
}

/**
 * Whether this element contains the page that the user sees. Each page covers the pages before it
 * in the document, so this is the last element that is not hidden.
 */
export function isWrapperOfTopmostVisiblePage(pageWrapper: Element): boolean {
  for (let next = pageWrapper.nextElementSibling; next; next = next.nextElementSibling) {
    if (next.checkVisibility()) return false;
  }
  return pageWrapper.checkVisibility();
}
