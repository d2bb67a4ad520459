import { isMotionAllowed } from './isMotionAllowed';
import {
  findWrapperOfCoveredPage,
  findWrapperOfTopmostPage,
  getPageBelow,
  isWrapperOfTopmostVisiblePage,
  keepVisibleUntil,
} from './pageWrappers';
import { preparePageReinsertion } from './preparePageReinsertion';
import {
  runPageAnimations,
  type ClosedPage,
  type OpenedPage,
  type SlideDirection,
} from './runPageAnimations';

/*
 * Animates the pages of the browser's stack navigator. While React changes the document, each page
 * that opens, closes or gets covered adds itself to the current transition. The animations start in
 * a microtask after that, before the browser paints. Only then is it known whether a new page has
 * replaced another one or covers it.
 */

interface PageTransition {
  opened: OpenedPage[];
  /** The page that React is removing from the document. */
  unmounting?: ClosedPage;
  /** Resolves when the animations of these pages have started. */
  start: Promise<void>;
}

/** The transition that will start in the next microtask. Undefined if no animation is due. */
let currentTransition: PageTransition | undefined;

function getOrCreateTransition(): PageTransition {
  if (currentTransition) return currentTransition;
  const start = Promise.resolve().then(() => {
    currentTransition = undefined;
    startAnimations(transition);
  });
  const transition: PageTransition = { opened: [], start };
  currentTransition = transition;
  return transition;
}

function startAnimations({ opened, unmounting }: PageTransition): void {
  // Pages also unmount when another browser tab takes over the app. Their wrappers then stay in the
  // document, and there is nothing to animate.
  const hasClosed = unmounting !== undefined && !unmounting.pageWrapper.isConnected;
  runPageAnimations(opened, hasClosed ? unmounting : undefined);
}

/**
 * Keeps a covered page visible, so that the new page can slide over it. If the new page does not
 * slide, the covered page disappears immediately.
 *
 * Call this before anything measures the new page. Otherwise, the browser has to calculate the
 * layout of the whole document again after this change.
 */
export function keepCoveredPageVisible(page: HTMLElement): void {
  keepVisibleUntil(findWrapperOfCoveredPage(page), getOrCreateTransition().start);
}

/**
 * Animates a page that has just opened. The page slides over the page below, or fades in if it
 * replaces a page.
 */
export function animatePageOpening(page: HTMLElement, direction: SlideDirection): void {
  if (isMotionAllowed()) getOrCreateTransition().opened.push({ page, direction });
}

/**
 * Animates a page that React is about to remove. Does nothing if another page covers the page,
 * because the user does not see it.
 */
export function animatePageClosing(page: HTMLElement, direction: SlideDirection): void {
  const pageWrapper = findWrapperOfTopmostPage(page);
  const below = getPageBelow(pageWrapper);
  if (!below || !isWrapperOfTopmostVisiblePage(pageWrapper) || !isMotionAllowed()) return;
  const reinsert = preparePageReinsertion(pageWrapper, below.pageWrapper);
  getOrCreateTransition().unmounting = { pageWrapper, below, direction, reinsert };
}
