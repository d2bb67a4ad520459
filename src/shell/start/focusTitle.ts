const PAUSE_MS = 100;
/** After that the user has begun without it. */
const TRIES = 30;

const isInSight = (element: Element): boolean => element.checkVisibility();

const findPage = (): Element | undefined =>
  Array.from(document.querySelectorAll('[data-page]')).filter(isInSight).at(-1);

const findTitle = (page: Element): HTMLElement | undefined =>
  Array.from(page.querySelectorAll<HTMLElement>('h1, [role="heading"]')).find(isInSight);

const PAGE_KEYS = new Set(['PageUp', 'PageDown', 'Home', 'End', 'ArrowUp', 'ArrowDown', ' ']);

/** What scrolls in the middle of the page. */
function findScroller(page: Element): HTMLElement | undefined {
  const { left, top, width, height } = page.getBoundingClientRect();
  let element = document.elementFromPoint(left + width / 2, top + height / 2);
  while (element && element !== page) {
    const isScroller = /auto|scroll/.test(getComputedStyle(element).overflowY);
    if (isScroller && element.scrollHeight > element.clientHeight) return element as HTMLElement;
    element = element.parentElement;
  }
  return undefined;
}

/** Browsers scroll what is around the focus, and nothing is around a title. */
function passOnPageKeys({ key, target }: KeyboardEvent): void {
  const page = PAGE_KEYS.has(key) && (target as Element).closest('[data-page]');
  const scroller = page && findScroller(page);
  if (!scroller) return;
  scroller.tabIndex = -1;
  scroller.focus({ preventScroll: true });
}

let newest = 0;

/**
 * Takes the focus to the title of the page that has just come, so that a screen reader says where one
 * is and Tab begins there. The page may still be loading, and the one below may keep the focus until
 * it is covered. A field that takes the focus by itself keeps it.
 */
export function focusTitle(triesLeft = TRIES, own = (newest += 1)): void {
  if (own !== newest || triesLeft === 0) return;
  const page = findPage();
  if (page?.contains(document.activeElement)) return;
  const title = document.activeElement === document.body && page && findTitle(page);
  if (!title) {
    setTimeout(focusTitle, PAUSE_MS, triesLeft - 1, own);
    return;
  }
  title.tabIndex = -1;
  title.addEventListener('keydown', passOnPageKeys);
  title.focus({ preventScroll: true });
}
