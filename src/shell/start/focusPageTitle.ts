import { isDisplayed } from '@/ui/kit/isDisplayed';

const RETRY_DELAY_MS = 100;
/**
 * The maximum number of attempts to find the title. With the retry delay, they take three seconds.
 * After that, the user may already be using the page, so the focus must not move.
 */
const MAX_ATTEMPTS = 30;

/**
 * Returns the visible page, which is the top one. Each page of the stack has the attribute
 * `data-page`.
 */
const findVisiblePage = (): Element | undefined =>
  Array.from(document.querySelectorAll('[data-page]')).filter(isDisplayed).at(-1);

const findTitle = (page: Element): HTMLElement | undefined =>
  Array.from(page.querySelectorAll<HTMLElement>('h1, [role="heading"]')).find(isDisplayed);

const SCROLL_KEYS = new Set(['PageUp', 'PageDown', 'Home', 'End', 'ArrowUp', 'ArrowDown', ' ']);

/** Returns the scrollable element in the middle of the page. */
function findScrollableContent(page: Element): HTMLElement | undefined {
  const { left, top, width, height } = page.getBoundingClientRect();
  let element = document.elementFromPoint(left + width / 2, top + height / 2);
  while (element && element !== page) {
    const canScroll = /auto|scroll/.test(getComputedStyle(element).overflowY);
    if (canScroll && element.scrollHeight > element.clientHeight) return element as HTMLElement;
    element = element.parentElement;
  }
  return undefined;
}

/**
 * When the user presses a scroll key, moves the focus from the title to the scrollable content.
 * Browsers scroll only the element that contains the focus.
 */
function focusContentOnScrollKey({ key, target }: KeyboardEvent): void {
  if (!SCROLL_KEYS.has(key)) return;
  const page = (target as Element).closest('[data-page]');
  const scroller = page ? findScrollableContent(page) : undefined;
  if (!scroller) return;
  scroller.tabIndex = -1;
  scroller.focus({ preventScroll: true });
}

/** Counts the calls of `focusPageTitle`. Each new call ends the retries of earlier calls. */
let latestFocusRequestId = 0;

/**
 * Focuses the page's title. Retries until the page has a title. Stops if another element of the
 * page has the focus.
 */
function tryToFocusPageTitle(focusRequestId: number, attemptsLeft: number): void {
  const isStale = focusRequestId !== latestFocusRequestId;
  if (isStale || attemptsLeft === 0) return;
  const page = findVisiblePage();
  const hasPageFocus = page?.contains(document.activeElement);
  if (hasPageFocus) return;
  // Wait until no element has the focus, because the previous page keeps the focus until the new
  // page covers it.
  const isFocusFree = document.activeElement === document.body;
  const title = page && isFocusFree ? findTitle(page) : undefined;
  if (!title) {
    setTimeout(tryToFocusPageTitle, RETRY_DELAY_MS, focusRequestId, attemptsLeft - 1);
    return;
  }
  title.tabIndex = -1;
  title.addEventListener('keydown', focusContentOnScrollKey);
  title.focus({ preventScroll: true });
}

/**
 * Focuses the title of a page that has just opened, so that screen readers announce the page and
 * the Tab key starts there.
 */
export function focusPageTitle(): void {
  latestFocusRequestId += 1;
  tryToFocusPageTitle(latestFocusRequestId, MAX_ATTEMPTS);
}
