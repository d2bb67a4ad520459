import { isMotionAllowed } from './isMotionAllowed';
import { findFrame, getPageBelow, isTopVisibleFrame, type FramedPage } from './pageFrames';

/*
 * Animates the pages of the browser's stack navigator. While React changes the document, each page
 * that opens, closes or gets covered adds itself to the current transition. The animations start in
 * a microtask after that, before the browser paints. Only then is it known whether a new page has
 * replaced another one or covers it.
 */

const SLIDE_TIMING: KeyframeAnimationOptions = {
  duration: 280,
  easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)',
};
const FADE_TIMING: KeyframeAnimationOptions = { duration: 160, easing: 'ease-out' };

type SlideDirection = 'sideways' | 'upwards';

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

interface Transition {
  opened: OpenedPage[];
  closed?: ClosedPage;
  coveredFrames: HTMLElement[];
}

/**
 * The page changes that will be animated together in the next microtask. Undefined if there are
 * none.
 */
let currentTransition: Transition | undefined;

function getOrCreateTransition(): Transition {
  if (currentTransition) return currentTransition;
  const transition: Transition = { opened: [], coveredFrames: [] };
  currentTransition = transition;
  queueMicrotask(() => {
    currentTransition = undefined;
    startAnimations(transition);
  });
  return transition;
}

function startAnimations({ opened, closed, coveredFrames }: Transition): void {
  if (opened.length > 0 && closed) opened.forEach(fadeIn);
  else if (opened.length > 0) opened.forEach(slideIn);
  else if (closed) slideOut(closed);

  // Hide the covered pages that no page slides over.
  coveredFrames.filter((frame) => !slidingFrames.has(frame)).forEach(letNavigatorHideFrame);
}

/** The frames of covered pages that are still moving aside while another page slides over them. */
const slidingFrames = new Set<HTMLElement>();

/**
 * The navigator hides covered pages, but the style sheet overrules that for frames with the
 * attribute `data-stays-visible`.
 */
function keepFrameVisible(frame: HTMLElement): void {
  frame.dataset.staysVisible = '';
}

function letNavigatorHideFrame(frame: HTMLElement): void {
  delete frame.dataset.staysVisible;
}

/**
 * Keeps a page visible until it is known whether another page slides over it. Call this before
 * anything measures the new page. Otherwise, the browser has to lay out the whole document again.
 */
export function keepCoveredPageVisible(page: HTMLElement): void {
  const frame = findFrame(page, 'nextElementSibling');
  keepFrameVisible(frame);
  getOrCreateTransition().coveredFrames.push(frame);
}

/**
 * Animates a page that has just opened. The page slides over the page below, or fades in if it
 * replaces a page.
 */
export function animateOpening(page: HTMLElement, direction: SlideDirection): void {
  if (isMotionAllowed()) getOrCreateTransition().opened.push({ page, direction });
}

/**
 * Animates a page that React is about to remove, unless another page replaces it. Puts the page's
 * elements back into the document until the animation has ended, with their scroll positions.
 */
export function animateClosing(page: HTMLElement, direction: SlideDirection): void {
  const frame = findFrame(page, 'previousElementSibling');
  const below = getPageBelow(frame);
  const navigator = frame.parentElement;
  if (!navigator || !below || !isTopVisibleFrame(frame) || !isMotionAllowed()) return;
  const scrollPositions = Array.from(frame.querySelectorAll('*'))
    .filter(({ scrollTop, scrollLeft }) => scrollTop !== 0 || scrollLeft !== 0)
    .map((element) => ({ element, top: element.scrollTop, left: element.scrollLeft }));
  getOrCreateTransition().closed = { frame, navigator, below, direction, scrollPositions };
}

function fadeIn({ page }: OpenedPage): void {
  page.animate([{ opacity: 0 }, { opacity: 1 }], FADE_TIMING);
}

function slideIn({ page, direction }: OpenedPage): void {
  const frame = findFrame(page, 'previousElementSibling');
  const below = getPageBelow(frame);
  if (!below) return;
  const offScreen = { transform: OFF_SCREEN_TRANSFORM[direction] };
  void animateFrontPage(frame, [offScreen, { transform: 'none' }]);
  void animateCoveredPage(below, direction);
}

function slideOut({ frame, navigator, below, direction, scrollPositions }: ClosedPage): void {
  // React also cleans up the effects of pages that stay in the document. Do not animate these
  // pages.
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
 * Moves the frame of the page on top. The style sheet adds the page's shadow, because browsers
 * animate a transform on the GPU only if nothing else changes with it. Never rejects.
 */
async function animateFrontPage(frame: HTMLElement, keyframes: Keyframe[]): Promise<void> {
  frame.dataset.isMovingPage = '';
  await frame.animate(keyframes, SLIDE_TIMING).finished.catch(() => undefined);
  delete frame.dataset.isMovingPage;
}
