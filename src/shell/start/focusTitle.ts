const RETRY_DELAY_MS = 100;
/** Gives up after three seconds, because the user has begun to use the page by then. */
const MAX_ATTEMPTS = 30;

const isVisible = (element: Element): boolean => element.checkVisibility();

/** Finds the page in front. Each page of the stack has the attribute `data-page`. */
const findFrontPage = (): Element | undefined =>
  Array.from(document.querySelectorAll('[data-page]')).filter(isVisible).at(-1);

const findTitle = (page: Element): HTMLElement | undefined =>
  Array.from(page.querySelectorAll<HTMLElement>('h1, [role="heading"]')).find(isVisible);

const SCROLL_KEYS = new Set(['PageUp', 'PageDown', 'Home', 'End', 'ArrowUp', 'ArrowDown', ' ']);

/** Finds the scrollable element in the middle of the page. */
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
 * Moves the focus to the page's content when a scroll key is pressed. Browsers scroll the element
 * around the focus, and the title is outside of the scrollable content.
 */
function focusScrollableContent({ key, target }: KeyboardEvent): void {
  if (!SCROLL_KEYS.has(key)) return;
  const page = (target as Element).closest('[data-page]');
  const scroller = page ? findScrollableContent(page) : undefined;
  if (!scroller) return;
  scroller.tabIndex = -1;
  scroller.focus({ preventScroll: true });
}

/** Number of the latest call of `focusTitle`. The attempts of earlier calls are stale. */
let latestCallNumber = 0;

/** Retries with a timer until the page has a title, or has taken the focus itself. */
function tryToFocusTitle(call: number, attemptsLeft: number): void {
  const isStale = call !== latestCallNumber;
  if (isStale || attemptsLeft === 0) return;
  const page = findFrontPage();
  const hasPageFocus = page?.contains(document.activeElement);
  if (hasPageFocus) return;
  // The previous page keeps the focus until it is covered, so wait until then.
  const isFocusFree = document.activeElement === document.body;
  const title = page && isFocusFree ? findTitle(page) : undefined;
  if (!title) {
    setTimeout(tryToFocusTitle, RETRY_DELAY_MS, call, attemptsLeft - 1);
    return;
  }
  title.tabIndex = -1;
  title.addEventListener('keydown', focusScrollableContent);
  title.focus({ preventScroll: true });
}

/**
 * Moves the focus to the title of a page that has just opened, so that screen readers announce the
 * page and Tab starts there. Waits for the title while the page loads. Elements of the page that
 * have taken the focus themselves keep it.
 */
export function focusTitle(): void {
  latestCallNumber += 1;
  tryToFocusTitle(latestCallNumber, MAX_ATTEMPTS);
}
