import { hidePageFrameUnlessSliding, showPageFrameWhileSliding } from './coveredFrames';
import { findFrontPageFrame, getPageBelow, type PageWithFrame } from './pageFrames';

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

/**
 * A page that closes, with everything that is needed to show it again. React removes it from the
 * document before the animations start.
 */
interface ClosedPage {
  frame: HTMLElement;
  navigator: HTMLElement;
  below: PageWithFrame;
  direction: SlideDirection;
  scrollPositions: { element: Element; top: number; left: number }[];
}

/** The pages that open, close or get covered in the same step. Their animations start together. */
export interface PageTransition {
  opened: OpenedPage[];
  closed?: ClosedPage;
  coveredFrames: HTMLElement[];
}

/** Starts the animations of a transition, and hides the covered pages that do not move. */
export function runPageAnimations({ opened, closed, coveredFrames }: PageTransition): void {
  // If only the options of a page have changed, `StackPage` also reports the page as closed. Do not
  // animate such a page, because it stays open.
  const wasRemoved = closed?.frame.isConnected === false;

  if (opened.length > 0 && closed) opened.forEach(fadeIn);
  else if (opened.length > 0) opened.forEach(slideIn);
  else if (closed && wasRemoved) slideOut(closed);

  coveredFrames.forEach(hidePageFrameUnlessSliding);
}

function fadeIn({ page }: OpenedPage): void {
  page.animate([{ opacity: 0 }, { opacity: 1 }], FADE_TIMING);
}

function slideIn({ page, direction }: OpenedPage): void {
  const frame = findFrontPageFrame(page);
  const below = getPageBelow(frame);
  if (!below) return;
  const offScreen = { transform: OFF_SCREEN_TRANSFORM[direction] };
  void animateFrontPage(frame, [offScreen, { transform: 'none' }]);
  void showPageFrameWhileSliding(below.frame, () => animateCoveredPage(below.page, direction));
}

/**
 * Shows a closed page again during its closing animation, because React has already removed the
 * page. The user cannot press anything on it.
 */
function reinsertClosedPage({ frame, navigator, scrollPositions }: ClosedPage): void {
  frame.inert = true;
  frame.ariaHidden = 'true';
  navigator.append(frame);
  scrollPositions.forEach(({ element, top, left }) => {
    element.scrollTop = top;
    element.scrollLeft = left;
  });
}

function slideOut(closed: ClosedPage): void {
  const { frame, below, direction } = closed;
  reinsertClosedPage(closed);
  const offScreen = { transform: OFF_SCREEN_TRANSFORM[direction] };
  void animateFrontPage(frame, [{ transform: 'none' }, offScreen]).then(() => frame.remove());
  below.page.animate(
    [{ transform: COVERED_TRANSFORM[direction] }, { transform: 'none' }],
    SLIDE_TIMING,
  );
}

/** Moves a page aside while another page slides over it. Never rejects. */
async function animateCoveredPage(page: HTMLElement, direction: SlideDirection): Promise<void> {
  const keyframes = [{ transform: 'none' }, { transform: COVERED_TRANSFORM[direction] }];
  // `finished` rejects if the animation is cancelled, which is not an error.
  await page.animate(keyframes, SLIDE_TIMING).finished.catch(() => undefined);
}

/**
 * Slides the front page in or out. Never rejects. Animate only `transform` here, because browsers
 * then use the GPU. The style sheet adds the page's shadow.
 */
async function animateFrontPage(frame: HTMLElement, keyframes: Keyframe[]): Promise<void> {
  frame.dataset.isMovingPage = '';
  await frame.animate(keyframes, SLIDE_TIMING).finished.catch(() => undefined);
  delete frame.dataset.isMovingPage;
}
