import { isMotionAllowed } from './isMotionAllowed';
import {
  findWrapperOfCoveredPage,
  findWrapperOfTopmostPage,
  getPageBelow,
  isWrapperOfTopmostVisiblePage,
  showCoveredPage,
} from './pageWrappers';
import { runPageAnimations, type PageTransition, type SlideDirection } from './runPageAnimations';

/*
 * Animates the pages of the browser's stack navigator. While React changes the document, each page
 * that opens, closes or gets covered adds itself to the current transition. The animations start in
 * a microtask after that, before the browser paints. Only then is it known whether a new page has
 * replaced another one or covers it.
 */

/**
 * The pages whose animations will start together in the next microtask. Undefined if no animation
 * is due.
 */
let currentTransition: PageTransition | undefined;

function getOrCreateTransition(): PageTransition {
  if (currentTransition) return currentTransition;
  const transition: PageTransition = { opened: [], hideCoveredPages: [] };
  currentTransition = transition;
  queueMicrotask(() => {
    currentTransition = undefined;
    runPageAnimations(transition);
  });
  return transition;
}

/**
 * Keeps a covered page visible, so that the new page can slide over it. If the new page does not
 * slide, `runPageAnimations` hides the covered page immediately.
 *
 * Call this before anything measures the new page. Otherwise, the browser has to calculate the
 * layout of the whole document again after this change.
 */
export function keepCoveredPageVisible(page: HTMLElement): void {
  const hideCoveredPage = showCoveredPage(findWrapperOfCoveredPage(page));
  getOrCreateTransition().hideCoveredPages.push(hideCoveredPage);
}

/**
 * Animates a page that has just opened. The page slides over the page below, or fades in if it
 * replaces a page.
 */
export function animatePageOpening(page: HTMLElement, direction: SlideDirection): void {
  if (isMotionAllowed()) getOrCreateTransition().opened.push({ page, direction });
}

/**
 * Prepares the animation of a page that is about to close. React removes the page immediately, so
 * this function keeps the page's elements and scroll positions for the animation.
 */
export function animatePageClosing(page: HTMLElement, direction: SlideDirection): void {
  const pageWrapper = findWrapperOfTopmostPage(page);
  const below = getPageBelow(pageWrapper);
  const navigator = pageWrapper.parentElement;
  if (!navigator || !below || !isWrapperOfTopmostVisiblePage(pageWrapper) || !isMotionAllowed())
    return;
  const scrollPositions = Array.from(pageWrapper.querySelectorAll('*'))
    .filter(({ scrollTop, scrollLeft }) => scrollTop !== 0 || scrollLeft !== 0)
    .map((element) => ({ element, top: element.scrollTop, left: element.scrollLeft }));
  const unmounted = { pageWrapper, navigator, below, direction, scrollPositions };
  getOrCreateTransition().unmounted = unmounted;
}
