import { isDisplayed } from '../isDisplayed';

/*
 * The navigator puts a wrapper element around each page, and hides the wrappers of covered pages.
 * All wrappers are siblings, in the order in which the pages were opened.
 */

/**
 * Returns the wrapper element of a page: the closest ancestor that has a previous or next sibling,
 * depending on `sibling`. The elements between the page and its wrapper have no siblings.
 */
function findPageWrapperBySibling(
  page: HTMLElement,
  sibling: 'previousElementSibling' | 'nextElementSibling',
): HTMLElement {
  let pageWrapper = page;
  while (pageWrapper.parentElement && !pageWrapper[sibling])
    pageWrapper = pageWrapper.parentElement;
  return pageWrapper;
}

/**
 * Returns the wrapper element of `page` if `page` covers another page. Otherwise, returns an
 * element around all pages, for which `getPageBelow` returns undefined.
 */
export const findWrapperOfTopmostPage = (page: HTMLElement): HTMLElement =>
  findPageWrapperBySibling(page, 'previousElementSibling');

/** Returns the wrapper element of `page`. Works only while another page covers `page`. */
export const findWrapperOfCoveredPage = (page: HTMLElement): HTMLElement =>
  findPageWrapperBySibling(page, 'nextElementSibling');

export interface PageWithWrapper {
  pageWrapper: HTMLElement;
  page: HTMLElement;
}

/** Returns the page directly below the topmost page, if there is one. */
export function getPageBelow(topmostPageWrapper: Element): PageWithWrapper | undefined {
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
    if (isDisplayed(next)) return false;
  }
  return isDisplayed(pageWrapper);
}

/** For each covered page, how many callers of `keepVisibleUntil` still need it to be visible. */
const visibilityRequestCounts = new WeakMap<HTMLElement, number>();

function changeVisibilityRequestCount(pageWrapper: HTMLElement, difference: number): void {
  const count = (visibilityRequestCounts.get(pageWrapper) ?? 0) + difference;
  visibilityRequestCounts.set(pageWrapper, count);
  // The style sheet (`ui/theme/global.css`) keeps covered pages with this attribute visible.
  pageWrapper.toggleAttribute('data-stays-visible', count > 0);
}

/** Keeps a covered page visible until `end` settles. */
export function keepVisibleUntil(pageWrapper: HTMLElement, end: Promise<void>): void {
  changeVisibilityRequestCount(pageWrapper, 1);
  void end.finally(() => changeVisibilityRequestCount(pageWrapper, -1));
}
