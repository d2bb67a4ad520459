import { isMotionAllowed } from './isMotionAllowed';
import {
  findWrapperOfCoveredPage,
  findWrapperOfTopmostPage,
  getPageBelow,
  isWrapperOfTopmostVisiblePage,
  keepVisibleUntil,
  type PageWithWrapper,
} from './pageWrappers';
import { preparePageReinsertion } from './preparePageReinsertion';

/*
 * Animates the pages of the browser's stack navigator. While React changes the document, each page
 * that opens, closes or gets covered adds itself to the current transition. The animations start in
 * a microtask after that, before the browser paints. Only then is it known whether a new page has
 * replaced another one or covers it.
 */

export type SlideDirection = 'sideways' | 'upwards';

interface OpenedPage {
  page: HTMLElement;
  direction: SlideDirection;
}

interface UnmountingPage {
  pageWrapper: HTMLElement;
  below: PageWithWrapper;
  direction: SlideDirection;
  /** Puts the removed page back into the document, so that its closing animation can run. */
  reinsert: () => void;
}

interface PageTransition {
  opened: OpenedPage[];
  /** The page that React is removing from the document. */
  unmounting?: UnmountingPage;
  /** Resolves when the animations of these pages have started. */
  animationStart: Promise<void>;
}

/** The transition that will start in the next microtask. Undefined if no animation is due. */
let currentTransition: PageTransition | undefined;

function getOrCreateTransition(): PageTransition {
  if (currentTransition) return currentTransition;
  const transition: PageTransition = {
    opened: [],
    animationStart: Promise.resolve().then(() => {
      currentTransition = undefined;
      startAnimations(transition);
    }),
  };
  currentTransition = transition;
  return transition;
}

/**
 * Keeps a covered page visible, so that the new page can slide over it. Call this before anything
 * measures the new page. Otherwise, the browser has to lay out the whole document again.
 */
export function keepCoveredPageVisible(page: HTMLElement): void {
  keepVisibleUntil(findWrapperOfCoveredPage(page), getOrCreateTransition().animationStart);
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

function startAnimations({ opened, unmounting }: PageTransition): void {
  // Pages also unmount when another browser tab takes over the app, but their wrappers then stay in
  // the document. So a page has closed only if its wrapper has been removed.
  const hasClosed = unmounting?.pageWrapper.isConnected === false;
  if (!hasClosed) opened.forEach(slideIn);
  else if (opened.length === 0) slideOut(unmounting);
  else opened.forEach(fadeIn);
}

const SLIDE_TIMING: KeyframeAnimationOptions = {
  duration: 280,
  easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)',
};
const FADE_TIMING: KeyframeAnimationOptions = { duration: 160, easing: 'ease-out' };

/** Position of a page before it opens and after it closes. */
const OFF_SCREEN_PAGE_TRANSFORM = { sideways: 'translateX(100%)', upwards: 'translateY(100%)' };
/** Position of a page while another page covers it. */
const COVERED_PAGE_TRANSFORM = { sideways: 'translateX(-24%)', upwards: 'none' };

/** Shows a page that has replaced another page. */
function fadeIn({ page }: OpenedPage): void {
  page.animate([{ opacity: 0 }, { opacity: 1 }], FADE_TIMING);
}

/** Slides a page over the page below, which moves aside and stays visible until the end. */
function slideIn({ page, direction }: OpenedPage): void {
  const pageWrapper = findWrapperOfTopmostPage(page);
  const below = getPageBelow(pageWrapper);
  if (!below) return;
  void slideTopmostPage(pageWrapper, [
    { transform: OFF_SCREEN_PAGE_TRANSFORM[direction] },
    { transform: 'none' },
  ]);
  const endOfAnimation = slide(below.page, [
    { transform: 'none' },
    { transform: COVERED_PAGE_TRANSFORM[direction] },
  ]);
  keepVisibleUntil(below.pageWrapper, endOfAnimation);
}

/** Slides a closed page away, and moves the page below back to its place. */
function slideOut({ pageWrapper, below, direction, reinsert }: UnmountingPage): void {
  reinsert();
  void slideTopmostPage(pageWrapper, [
    { transform: 'none' },
    { transform: OFF_SCREEN_PAGE_TRANSFORM[direction] },
  ]).then(() => pageWrapper.remove());
  void slide(below.page, [{ transform: COVERED_PAGE_TRANSFORM[direction] }, { transform: 'none' }]);
}

async function slideTopmostPage(pageWrapper: HTMLElement, keyframes: Keyframe[]): Promise<void> {
  // With this attribute, the style sheet (`ui/theme/global.css`) draws the page's shadow.
  pageWrapper.dataset.isMovingPage = '';
  await slide(pageWrapper, keyframes);
  delete pageWrapper.dataset.isMovingPage;
}

/**
 * Resolves at the end of the animation. Animate only `transform` here, because browsers then use
 * the GPU.
 */
async function slide(element: HTMLElement, keyframes: Keyframe[]): Promise<void> {
  // `finished` rejects if the animation is cancelled, which is not an error.
  await element.animate(keyframes, SLIDE_TIMING).finished.catch(() => undefined);
}
