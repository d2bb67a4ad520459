const PAUSE_MS = 100;
/** After that the user has begun without it. */
const TRIES = 30;

const isInSight = (element: Element): boolean => element.checkVisibility();

const findPage = (): Element | undefined =>
  Array.from(document.querySelectorAll('[data-page]')).filter(isInSight).at(-1);

const findTitle = (page: Element): HTMLElement | undefined =>
  Array.from(page.querySelectorAll<HTMLElement>('h1, [role="heading"]')).find(isInSight);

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
  title.focus({ preventScroll: true });
}
