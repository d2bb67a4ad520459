import { isDisplayed } from '../isDisplayed';

/** A page of the browser's stack navigator, in the document. */
export interface StackPage {
  page: HTMLElement;
  /**
   * The element that the navigator puts around the page. The wrappers of all pages are siblings, in
   * the order in which the pages were opened. The navigator hides the wrappers of covered pages.
   */
  wrapper: HTMLElement;
}

/**
 * Returns undefined if the wrapper is not found, for example after an update of the router has
 * changed its elements. Pages then open and close without an animation.
 */
export function findStackPage(page: HTMLElement): StackPage | undefined {
  // `RootStack` sets `data-page-stack` on the parent of the navigator's own element.
  const wrapper = page.closest<HTMLElement>('[data-page-stack] > * > *');
  return wrapper ? { page, wrapper } : undefined;
}

/** Returns the page directly below a page, if there is one. */
export function getPageBelow({ wrapper }: StackPage): StackPage | undefined {
  const wrapperBelow = wrapper.previousElementSibling as HTMLElement | null;
  const page = wrapperBelow?.querySelector<HTMLElement>('[data-page]');
  return wrapperBelow && page ? { page, wrapper: wrapperBelow } : undefined;
}

/** Whether the user sees this page: it is not hidden, and no other page covers it. */
export function isTopmostVisiblePage({ wrapper }: StackPage): boolean {
  for (let next = wrapper.nextElementSibling; next; next = next.nextElementSibling) {
    if (isDisplayed(next)) return false;
  }
  return isDisplayed(wrapper);
}

/** The number of `keepVisibleUntil` calls that still need a wrapper to be visible, by wrapper. */
const visibilityRequestCounts = new WeakMap<HTMLElement, number>();

function changeVisibilityRequestCount(wrapper: HTMLElement, difference: number): void {
  const count = (visibilityRequestCounts.get(wrapper) ?? 0) + difference;
  visibilityRequestCounts.set(wrapper, count);
  // The style sheet (`ui/theme/global.css`) keeps covered pages with this attribute visible.
  wrapper.toggleAttribute('data-stays-visible', count > 0);
}

/** Keeps a covered page visible until `end` settles. */
export function keepVisibleUntil({ wrapper }: StackPage, end: Promise<void>): void {
  changeVisibilityRequestCount(wrapper, 1);
  void end.finally(() => changeVisibilityRequestCount(wrapper, -1));
}
