import { isMotionAllowed } from './isMotionAllowed';

const MOTION: KeyframeAnimationOptions = {
  duration: 280,
  easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)',
};
const FADE: KeyframeAnimationOptions = { duration: 160, easing: 'ease-out' };

type Direction = 'sideways' | 'upwards';

/** Where a page starts when it opens, and ends when it closes. */
const OFF_SCREEN = { sideways: 'translateX(100%)', upwards: 'translateY(100%)' };
/** Where a page ends when another one covers it. */
const COVERED = { sideways: 'translateX(-24%)', upwards: 'none' };

/**
 * Returns the element that the navigator has created for a page. The elements of all pages are
 * siblings, in the order in which the pages were opened.
 */
function getFrame(page: HTMLElement): HTMLElement {
  let frame = page;
  while (frame.parentElement && !frame.previousElementSibling) frame = frame.parentElement;
  return frame;
}

interface FramedPage {
  frame: HTMLElement;
  page: HTMLElement;
}

function getPageBelow(frontFrame: Element): FramedPage | undefined {
  const frame = frontFrame.previousElementSibling as HTMLElement | null;
  const page = frame?.querySelector<HTMLElement>('[data-page]');
  return frame && page ? { frame, page } : undefined;
}

/** Whether a page is visible and no later one is. Preloaded pages come later, but are hidden. */
function isTopVisibleFrame(frame: Element): boolean {
  for (let next = frame.nextElementSibling; next; next = next.nextElementSibling) {
    if (next.checkVisibility()) return false;
  }
  return frame.checkVisibility();
}

/** Frames of covered pages whose animation still runs. */
const animatedCoveredFrames = new Set<HTMLElement>();

/**
 * Keeps a page visible that another one is about to cover. The navigator would hide it at once, but
 * the style sheet overrules that for `data-stays-visible`. Call this before anything measures the
 * new page, or the browser has to lay out the whole document again.
 */
export function keepCoveredPageVisible(page: HTMLElement): void {
  let frame = page;
  while (frame.parentElement && !frame.nextElementSibling) frame = frame.parentElement;
  frame.dataset.staysVisible = '';
  // By then `enter` has started the animation, unless the new page opens without one.
  queueMicrotask(() => {
    if (!animatedCoveredFrames.has(frame)) delete frame.dataset.staysVisible;
  });
}

async function animateCoveredPage({ frame, page }: FramedPage, direction: Direction) {
  frame.dataset.staysVisible = '';
  animatedCoveredFrames.add(frame);
  const keyframes = [{ transform: 'none' }, { transform: COVERED[direction] }];
  // `finished` rejects if the animation is cancelled.
  await page.animate(keyframes, MOTION).finished.catch(() => undefined);
  animatedCoveredFrames.delete(frame);
  delete frame.dataset.staysVisible;
}

/**
 * Moves the frame of the page on top. The style sheet adds its shadow: browsers animate a transform
 * on the GPU only if nothing else changes with it.
 */
async function animateFrontPage(frame: HTMLElement, keyframes: Keyframe[]): Promise<void> {
  frame.dataset.isMovingPage = '';
  await frame.animate(keyframes, MOTION).finished.catch(() => undefined);
  delete frame.dataset.isMovingPage;
}

/** The page that React has just removed. If another one opens at the same time, it is a replacement. */
let removedFrame: HTMLElement | undefined;

/** Animates a page that has just opened. It slides over the page below, or fades in as a replacement. */
export function animateOpening(page: HTMLElement, direction: Direction): void {
  const isReplacement = removedFrame !== undefined;
  removedFrame = undefined;
  if (!isMotionAllowed()) return;
  if (isReplacement) {
    page.animate([{ opacity: 0 }, { opacity: 1 }], FADE);
    return;
  }
  const frame = getFrame(page);
  const below = getPageBelow(frame);
  if (!below) return;
  void animateFrontPage(frame, [{ transform: OFF_SCREEN[direction] }, { transform: 'none' }]);
  void animateCoveredPage(below, direction);
}

/**
 * Animates a page that React is about to remove. Its elements are added to the document again until
 * the animation has ended, with their scroll positions.
 */
export function animateClosing(page: HTMLElement, direction: Direction): void {
  const frame = getFrame(page);
  const below = getPageBelow(frame);
  const navigator = frame.parentElement;
  if (!navigator || !below || !isTopVisibleFrame(frame) || !isMotionAllowed()) return;

  const scrollPositions = Array.from(frame.querySelectorAll('*'))
    .filter(({ scrollTop, scrollLeft }) => scrollTop !== 0 || scrollLeft !== 0)
    .map((element) => ({ element, top: element.scrollTop, left: element.scrollLeft }));
  removedFrame = frame;

  // By then React has removed the page, and `enter` has run for a replacement.
  queueMicrotask(() => {
    if (removedFrame !== frame) return;
    removedFrame = undefined;
    if (frame.isConnected) return;
    frame.inert = true;
    frame.ariaHidden = 'true';
    navigator.append(frame);
    scrollPositions.forEach(({ element, top, left }) => {
      element.scrollTop = top;
      element.scrollLeft = left;
    });
    const keyframes = [{ transform: 'none' }, { transform: OFF_SCREEN[direction] }];
    void animateFrontPage(frame, keyframes).then(() => frame.remove());
    below.page.animate([{ transform: COVERED[direction] }, { transform: 'none' }], MOTION);
  });
}
