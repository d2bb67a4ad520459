import { findPageFrame, getPageBelow, type FramedPage } from './pageFrames';

const SLIDE_TIMING: KeyframeAnimationOptions = {
  duration: 280,
  easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)',
};
const FADE_TIMING: KeyframeAnimationOptions = { duration: 160, easing: 'ease-out' };

export type SlideDirection = 'sideways' | 'upwards';

/** Position of a page before it opens and after it closes. */
const OFF_SCREEN_TRANSFORM = { sideways: 'translateX(100%)', upwards: 'translateY(100%)' };
/** Position of a page while another page covers it. */
const COVERED_TRANSFORM = { sideways: 'translateX(-24%)', upwards: 'none' };

interface OpenedPage {
  page: HTMLElement;
  direction: SlideDirection;
}

/** A page that React is removing, with everything that is needed to show it again. */
interface ClosedPage {
  frame: HTMLElement;
  navigator: HTMLElement;
  below: FramedPage;
  direction: SlideDirection;
  scrollPositions: { element: Element; top: number; left: number }[];
}

/** The page changes that are animated together. */
export interface PageTransition {
  opened: OpenedPage[];
  closed?: ClosedPage;
  coveredFrames: HTMLElement[];
}

/** The frames of covered pages that are still moving aside while another page slides over them. */
const slidingFrames = new Set<HTMLElement>();

/**
 * Keeps a covered page visible. The navigator hides such pages, but the style sheet shows all
 * frames with the attribute `data-stays-visible`.
 */
export function keepFrameVisible(frame: HTMLElement): void {
  frame.dataset.staysVisible = '';
}

function letNavigatorHideFrame(frame: HTMLElement): void {
  delete frame.dataset.staysVisible;
}

/** Starts the animations of a transition, and hides the covered pages that do not move. */
export function runPageAnimations({ opened, closed, coveredFrames }: PageTransition): void {
  if (opened.length > 0 && closed) opened.forEach(fadeIn);
  else if (opened.length > 0) opened.forEach(slideIn);
  else if (closed) slideOut(closed);

  // Hide the covered pages, except those that are still sliding because of this or an earlier
  // transition.
  coveredFrames.filter((frame) => !slidingFrames.has(frame)).forEach(letNavigatorHideFrame);
}

function fadeIn({ page }: OpenedPage): void {
  page.animate([{ opacity: 0 }, { opacity: 1 }], FADE_TIMING);
}

function slideIn({ page, direction }: OpenedPage): void {
  const frame = findPageFrame(page, 'previousElementSibling');
  const below = getPageBelow(frame);
  if (!below) return;
  const offScreen = { transform: OFF_SCREEN_TRANSFORM[direction] };
  void animateFrontPage(frame, [offScreen, { transform: 'none' }]);
  void animateCoveredPage(below, direction);
}

function slideOut({ frame, navigator, below, direction, scrollPositions }: ClosedPage): void {
  // React also runs this cleanup for pages that stay in the document. Do not animate these pages.
  const wasRemoved = !frame.isConnected;
  if (!wasRemoved) return;
  frame.inert = true;
  frame.ariaHidden = 'true';
  navigator.append(frame);
  scrollPositions.forEach(({ element, top, left }) => {
    element.scrollTop = top;
    element.scrollLeft = left;
  });
  const offScreen = { transform: OFF_SCREEN_TRANSFORM[direction] };
  void animateFrontPage(frame, [{ transform: 'none' }, offScreen]).then(() => frame.remove());
  below.page.animate(
    [{ transform: COVERED_TRANSFORM[direction] }, { transform: 'none' }],
    SLIDE_TIMING,
  );
}

/** Moves a page while another page covers it. Never rejects. */
async function animateCoveredPage({ frame, page }: FramedPage, direction: SlideDirection) {
  keepFrameVisible(frame);
  slidingFrames.add(frame);
  const keyframes = [{ transform: 'none' }, { transform: COVERED_TRANSFORM[direction] }];
  // `finished` rejects if the animation is cancelled, which is not an error.
  await page.animate(keyframes, SLIDE_TIMING).finished.catch(() => undefined);
  slidingFrames.delete(frame);
  letNavigatorHideFrame(frame);
}

/**
 * Moves the frame of the page on top. Never rejects. Do not animate the page's shadow here: the
 * style sheet adds it, because browsers use the GPU only if nothing but the transform changes.
 */
async function animateFrontPage(frame: HTMLElement, keyframes: Keyframe[]): Promise<void> {
  frame.dataset.isMovingPage = '';
  await frame.animate(keyframes, SLIDE_TIMING).finished.catch(() => undefined);
  delete frame.dataset.isMovingPage;
}
