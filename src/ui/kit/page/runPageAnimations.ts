import {
  findWrapperOfTopmostPage,
  getPageBelow,
  keepVisibleUntil,
  type PageWithWrapper,
} from './pageWrappers';

/*
 * The second half of a page transition. `pageAnimations.ts` collects the pages that open or close
 * while React changes the document. This file then animates them.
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

export interface OpenedPage {
  page: HTMLElement;
  direction: SlideDirection;
}

export interface ClosedPage {
  pageWrapper: HTMLElement;
  below: PageWithWrapper;
  direction: SlideDirection;
  /** Puts the page back into the document, because React has already removed it. */
  reinsert: () => void;
}

/** Starts the animations of the pages that have opened or closed in the same step. */
export function runPageAnimations(opened: OpenedPage[], closed: ClosedPage | undefined): void {
  const isReplacement = closed !== undefined && opened.length > 0;
  if (isReplacement) opened.forEach(fadeIn);
  else if (closed) slideOut(closed);
  else opened.forEach(slideIn);
}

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
function slideOut({ pageWrapper, below, direction, reinsert }: ClosedPage): void {
  reinsert();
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
