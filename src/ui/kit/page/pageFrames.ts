/*
 * The navigator wraps each page in an element, which is called its frame here. All frames are
 * siblings, in the order in which the pages were opened.
 */

/**
 * Returns the frame of a page, which is the navigator's element around the page. Only frames have
 * siblings, so goes up to the first element with the given sibling.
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

/** Returns the frame of the front page. The frames of the pages below come before it. */
export const findWrapperOfTopmostPage = (page: HTMLElement): HTMLElement =>
  findWrapperWithSibling(page, 'previousElementSibling');

/** Returns the frame of a covered page. The frame of the page above comes after it. */
export const findWrapperOfCoveredPage = (page: HTMLElement): HTMLElement =>
  findWrapperWithSibling(page, 'nextElementSibling');

export interface PageWithWrapperElement {
  pageWrapper: HTMLElement;
  page: HTMLElement;
}

/** Returns the page that the given frame covers, if there is one. */
export function getPageBelow(topmostPageWrapper: Element): PageWithWrapperElement | undefined {
  const pageWrapper = topmostPageWrapper.previousElementSibling as HTMLElement | null;
  const page = pageWrapper?.querySelector<HTMLElement>('[data-page]');
  return pageWrapper && page ? { pageWrapper, page } : undefined;
}

/**
 * Whether this frame contains the page that the user sees. Later frames in the document cover
 * earlier frames, but the frames of preloaded pages are hidden.
 */
export function isWrapperOfTopmostVisiblePage(pageWrapper: Element): boolean {
  for (let next = pageWrapper.nextElementSibling; next; next = next.nextElementSibling) {
    if (next.checkVisibility()) return false;
  }
  return pageWrapper.checkVisibility();
}
