import {
  hidePreviousPageUnlessAnimating,
  showPreviousPageDuringTransition,
} from './coveredPageFrames';
import { findWrapperOfTopmostPage, getPageBelow, type PageDomElements } from './pageFrames';

/*
 * The second half of a page transition. `pageAnimations.ts` collects the pages that open, close or
 * get covered while React changes the document. This file then animates them:
 *
 * - An opened page slides over the page below, or fades in if it replaces a page.
 * - React has already removed a closed page. Its element is put back into the document until the
 *   closing animation has ended. React no longer uses this element.
 * - The navigator hides a covered page. `coveredPageFrames.ts` delays this until the end of the
 *   animation.
 */

const SLIDE_TIMING: KeyframeAnimationOptions = {
  duration: 280,
  easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)',
};
const FADE_TIMING: KeyframeAnimationOptions = { duration: 160, easing: 'ease-out' };

export type SlideDirection = 'sideways' | 'upwards';

/** Position of a page before it opens and after it closes. */
const OFF_SCREEN_PAGE_TRANSFORM = { sideways: 'translateX(100%)', upwards: 'translateY(100%)' };
/** Position of a page while another page covers it. */
const COVERED_PAGE_TRANSFORM = { sideways: 'translateX(-24%)', upwards: 'none' };

interface OpenedPage {
  page: HTMLElement;
  direction: SlideDirection;
}

/** A page that closes, with everything that is needed to show it again after its removal. */
interface ClosedPage {
  pageWrapper: HTMLElement;
  navigator: HTMLElement;
  below: PageDomElements;
  direction: SlideDirection;
  scrollPositions: { element: Element; top: number; left: number }[];
}

/** The pages that open, close or get covered in the same step. Their animations start together. */
export interface PageTransition {
  opened: OpenedPage[];
  /**
   * A page that has probably closed. Check whether the page is still in the document, because
   * `BrowserPageTransition` also reports a page as closed when only its options have changed.
   */
  closed?: ClosedPage;
  coveredPageWrappers: HTMLElement[];
}

/** Starts the animations of a transition, and hides the covered pages that do not move. */
export function runPageAnimations({ opened, closed, coveredPageWrappers }: PageTransition): void {
  if (opened.length > 0) {
    opened.forEach(closed ? fadeIn : slideIn);
  } else if (closed) {
    const wasRemoved = !closed.pageWrapper.isConnected;
    if (wasRemoved) slideOut(closed);
  }

  coveredPageWrappers.forEach(hidePreviousPageUnlessAnimating);
}

function fadeIn({ page }: OpenedPage): void {
  page.animate([{ opacity: 0 }, { opacity: 1 }], FADE_TIMING);
}

function slideIn({ page, direction }: OpenedPage): void {
  const pageWrapper = findWrapperOfTopmostPage(page);
  const below = getPageBelow(pageWrapper);
  if (!below) return;
  const offScreen = { transform: OFF_SCREEN_PAGE_TRANSFORM[direction] };
  void animateTopmostPage(pageWrapper, [offScreen, { transform: 'none' }]);
  void showPreviousPageDuringTransition(below.pageWrapper, () =>
    animateCoveredPage(below.page, direction),
  );
}

/**
 * Puts a closed page back into the document, because React removes the page before its closing
 * animation. `inert` prevents the user from pressing anything on the page.
 */
function reinsertClosedPage({ pageWrapper, navigator, scrollPositions }: ClosedPage): void {
  pageWrapper.inert = true;
  pageWrapper.ariaHidden = 'true';
  navigator.append(pageWrapper);
  scrollPositions.forEach(({ element, top, left }) => {
    element.scrollTop = top;
    element.scrollLeft = left;
  });
}

function slideOut(closed: ClosedPage): void {
  const { pageWrapper, below, direction } = closed;
  reinsertClosedPage(closed);
  const offScreen = { transform: OFF_SCREEN_PAGE_TRANSFORM[direction] };
  void animateTopmostPage(pageWrapper, [{ transform: 'none' }, offScreen]).then(() =>
    pageWrapper.remove(),
  );
  below.page.animate(
    [{ transform: COVERED_PAGE_TRANSFORM[direction] }, { transform: 'none' }],
    SLIDE_TIMING,
  );
}

/** Moves a page aside while another page slides over it. Never rejects. */
async function animateCoveredPage(page: HTMLElement, direction: SlideDirection): Promise<void> {
  const keyframes = [{ transform: 'none' }, { transform: COVERED_PAGE_TRANSFORM[direction] }];
  // `finished` rejects if the animation is cancelled, which is not an error.
  await page.animate(keyframes, SLIDE_TIMING).finished.catch(() => undefined);
}

/**
 * Slides the topmost page in or out. Never rejects. Animate only `transform` here, because browsers
 * then use the GPU. The style sheet adds the page's shadow.
 */
async function animateTopmostPage(pageWrapper: HTMLElement, keyframes: Keyframe[]): Promise<void> {
  pageWrapper.dataset.isMovingPage = '';
  await pageWrapper.animate(keyframes, SLIDE_TIMING).finished.catch(() => undefined);
  delete pageWrapper.dataset.isMovingPage;
}
