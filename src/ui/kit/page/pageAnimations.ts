import { isMotionAllowed } from './isMotionAllowed';

/*
 * Animates the pages of the browser's stack navigator. When the user opens or closes a page, these
 * functions run in this order:
 *
 * 1. `animateClosing` for a page that React is about to remove.
 * 2. `keepCoveredPageVisible` for a page that gets covered.
 * 3. `animateOpening` for a page that has just opened.
 * 4. The microtasks of the first two, after React has changed the document. Only then is it known
 *    whether a closed page was replaced, and whether a covered page has an animation.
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

/*
 * The navigator wraps each page in an element, which is called its frame here. All frames are
 * siblings, in the order in which the pages were opened.
 */

/** Returns the frame of the front page: the first ancestor that has a frame before it. */
function getFrontFrame(page: HTMLElement): HTMLElement {
  let frame = page;
  while (frame.parentElement && !frame.previousElementSibling) frame = frame.parentElement;
  return frame;
}

/** Returns the frame of a covered page: the first ancestor that has a frame after it. */
function getCoveredFrame(page: HTMLElement): HTMLElement {
  let frame = page;
  while (frame.parentElement && !frame.nextElementSibling) frame = frame.parentElement;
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

/**
 * Whether the page in this frame is the last visible page. Preloaded pages come later in the
 * document, but are hidden.
 */
function isTopVisibleFrame(frame: Element): boolean {
  for (let next = frame.nextElementSibling; next; next = next.nextElementSibling) {
    if (next.checkVisibility()) return false;
  }
  return frame.checkVisibility();
}

/**
 * Frames of covered pages whose animation is still running. `animateCoveredPage` adds and removes
 * the frames.
 */
const animatedCoveredFrames = new Set<HTMLElement>();

/**
 * Keeps a page visible while another page slides over it. The navigator would hide the covered page
 * immediately, but the style sheet overrules that for `data-stays-visible`. Call this before
 * anything measures the new page. Otherwise, the browser has to lay out the whole document again.
 */
export function keepCoveredPageVisible(page: HTMLElement): void {
  const frame = getCoveredFrame(page);
  frame.dataset.staysVisible = '';
  // If `animateOpening` has not started an animation in the meantime, let the navigator hide the
  // page.
  queueMicrotask(() => {
    const isAnimated = animatedCoveredFrames.has(frame);
    if (!isAnimated) delete frame.dataset.staysVisible;
  });
}

/** Moves a page while another page covers it. Never rejects. */
async function animateCoveredPage({ frame, page }: FramedPage, direction: SlideDirection) {
  frame.dataset.staysVisible = '';
  animatedCoveredFrames.add(frame);
  const keyframes = [{ transform: 'none' }, { transform: COVERED_TRANSFORM[direction] }];
  // `finished` rejects if the animation is cancelled, which is not an error.
  await page.animate(keyframes, SLIDE_TIMING).finished.catch(() => undefined);
  animatedCoveredFrames.delete(frame);
  delete frame.dataset.staysVisible;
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

/**
 * The frame of the page that React is removing right now. Set by `animateClosing`, and cleared by
 * its microtask. If a page opens in between, it is a replacement: `animateOpening` then clears
 * this, which cancels the closing animation.
 */
let closingFrame: HTMLElement | undefined;

/**
 * Animates a page that has just opened. The page slides over the page below, or fades in if it
 * replaces a page.
 */
export function animateOpening(page: HTMLElement, direction: SlideDirection): void {
  const isReplacement = closingFrame !== undefined;
  closingFrame = undefined;
  if (!isMotionAllowed()) return;
  if (isReplacement) {
    page.animate([{ opacity: 0 }, { opacity: 1 }], FADE_TIMING);
    return;
  }
  const frame = getFrontFrame(page);
  const below = getPageBelow(frame);
  if (!below) return;
  void animateFrontPage(frame, [
    { transform: OFF_SCREEN_TRANSFORM[direction] },
    { transform: 'none' },
  ]);
  void animateCoveredPage(below, direction);
}

/**
 * Animates a page that React is about to remove. Puts the page's elements back into the document
 * until the animation has ended, with their scroll positions.
 */
export function animateClosing(page: HTMLElement, direction: SlideDirection): void {
  const frame = getFrontFrame(page);
  const below = getPageBelow(frame);
  const navigator = frame.parentElement;
  if (!navigator || !below || !isTopVisibleFrame(frame) || !isMotionAllowed()) return;

  const scrollPositions = Array.from(frame.querySelectorAll('*'))
    .filter(({ scrollTop, scrollLeft }) => scrollTop !== 0 || scrollLeft !== 0)
    .map((element) => ({ element, top: element.scrollTop, left: element.scrollLeft }));
  closingFrame = frame;

  queueMicrotask(() => {
    const wasReplaced = closingFrame !== frame;
    if (wasReplaced) return;
    closingFrame = undefined;
    const wasRemoved = !frame.isConnected;
    if (!wasRemoved) return;
    frame.inert = true;
    frame.ariaHidden = 'true';
    navigator.append(frame);
    scrollPositions.forEach(({ element, top, left }) => {
      element.scrollTop = top;
      element.scrollLeft = left;
    });
    const keyframes = [{ transform: 'none' }, { transform: OFF_SCREEN_TRANSFORM[direction] }];
    void animateFrontPage(frame, keyframes).then(() => frame.remove());
    below.page.animate(
      [{ transform: COVERED_TRANSFORM[direction] }, { transform: 'none' }],
      SLIDE_TIMING,
    );
  });
}
