import {
  findWrapperOfTopmostPage,
  getPageBelow,
  showCoveredPage,
  type PageWithWrapper,
} from './pageWrappers';

/*
 * The second half of a page transition. `pageAnimations.ts` collects the pages that open, close or
 * get covered while React changes the document. This file then animates them:
 *
 * - An opened page slides over the page below, or fades in if it replaces a page.
 * - React has already removed a closed page. Its element is put back into the document until the
 *   closing animation has ended. React no longer uses this element.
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

/** A page that React has unmounted, with everything that is needed to show it again. */
interface UnmountedPage {
  pageWrapper: HTMLElement;
  navigator: HTMLElement;
  below: PageWithWrapper;
  direction: SlideDirection;
  scrollPositions: { element: Element; top: number; left: number }[];
}

/** The pages that open, close or get covered in the same step. Their animations start together. */
export interface PageTransition {
  opened: OpenedPage[];
  unmounted?: UnmountedPage;
  /** Functions that hide the covered pages, which are visible until the animations have started. */
  hideCoveredPages: (() => void)[];
}

/** Starts the animations of a transition, and hides the covered pages that do not move. */
export function runPageAnimations({ opened, unmounted, hideCoveredPages }: PageTransition): void {
  // Pages also unmount when another browser tab takes over the app. Their wrappers then stay in the
  // document, and there is nothing to animate.
  const closed = unmounted?.pageWrapper.isConnected ? undefined : unmounted;
  if (opened.length > 0) opened.forEach(closed ? fadeIn : slideIn);
  else if (closed) slideOut(closed);

  hideCoveredPages.forEach((hide) => hide());
}

function fadeIn({ page }: OpenedPage): void {
  page.animate([{ opacity: 0 }, { opacity: 1 }], FADE_TIMING);
}

/** Slides a page over the page below, which stays visible until the end and moves aside. */
function slideIn({ page, direction }: OpenedPage): void {
  const pageWrapper = findWrapperOfTopmostPage(page);
  const below = getPageBelow(pageWrapper);
  if (!below) return;
  void slideTopmostPage(pageWrapper, [
    { transform: OFF_SCREEN_PAGE_TRANSFORM[direction] },
    { transform: 'none' },
  ]);
  const hidePageBelow = showCoveredPage(below.pageWrapper);
  void slide(below.page, [
    { transform: 'none' },
    { transform: COVERED_PAGE_TRANSFORM[direction] },
  ]).then(hidePageBelow);
}

/**
 * Puts a closed page back into the document, because React removes the page before its closing
 * animation. `inert` prevents the user from pressing anything on the page.
 */
function reinsertClosedPage({ pageWrapper, navigator, scrollPositions }: UnmountedPage): void {
  pageWrapper.inert = true;
  pageWrapper.ariaHidden = 'true';
  navigator.append(pageWrapper);
  scrollPositions.forEach(({ element, top, left }) => {
    element.scrollTop = top;
    element.scrollLeft = left;
  });
}

function slideOut(closed: UnmountedPage): void {
  const { pageWrapper, below, direction } = closed;
  reinsertClosedPage(closed);
  void slideTopmostPage(pageWrapper, [
    { transform: 'none' },
    { transform: OFF_SCREEN_PAGE_TRANSFORM[direction] },
  ]).then(() => pageWrapper.remove());
  void slide(below.page, [{ transform: COVERED_PAGE_TRANSFORM[direction] }, { transform: 'none' }]);
}

/**
 * Resolves at the end of the animation. Animate only `transform` here, because browsers then use
 * the GPU.
 */
async function slide(element: HTMLElement, keyframes: Keyframe[]): Promise<void> {
  // `finished` rejects if the animation is cancelled, which is not an error.
  await element.animate(keyframes, SLIDE_TIMING).finished.catch(() => undefined);
}

async function slideTopmostPage(pageWrapper: HTMLElement, keyframes: Keyframe[]): Promise<void> {
  // With this attribute, the style sheet (`ui/theme/global.css`) draws the page's shadow.
  pageWrapper.dataset.isMovingPage = '';
  await slide(pageWrapper, keyframes);
  delete pageWrapper.dataset.isMovingPage;
}
