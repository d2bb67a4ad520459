import { isMotionAllowed } from './isMotionAllowed';
import { preparePageReinsertion } from './preparePageReinsertion';
import {
  findStackPage,
  getPageBelow,
  isTopmostVisiblePage,
  keepVisibleUntil,
  type StackPage,
} from './stackPages';

/*
 * Animates the pages of the browser's stack navigator. While React changes the document, each page
 * that opens, closes or gets covered calls a function of this file:
 *
 * | the user            | calls                                          | animation                |
 * | ------------------- | ---------------------------------------------- | ------------------------ |
 * | opens a page        | `keepCoveredPageVisible`, `animatePageOpening` | slides over the old page |
 * | goes back           | `animatePageClosing`                           | slides away              |
 * | replaces a page     | `animatePageClosing`, `animatePageOpening`     | fades in                 |
 *
 * The animations start in a microtask after these calls, before the browser paints. Only then is it
 * known whether the user opens a page, goes back or replaces a page.
 */

export type SlideDirection = 'sideways' | 'upwards';

interface OpenedPage {
  page: HTMLElement;
  direction: SlideDirection;
}

interface UnmountingPage {
  closing: StackPage;
  below: StackPage;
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
  const covered = findStackPage(page);
  if (covered) keepVisibleUntil(covered, getOrCreateTransition().animationStart);
}

/**
 * Animates a page that has just opened. The page slides over the page below, or fades in if it
 * replaces a page.
 */
export function animatePageOpening(page: HTMLElement, direction: SlideDirection): void {
  if (isMotionAllowed()) getOrCreateTransition().opened.push({ page, direction });
}

/** Animates a page that React is about to remove, if the user sees that page. */
export function animatePageClosing(page: HTMLElement, direction: SlideDirection): void {
  const closing = findStackPage(page);
  const below = closing && getPageBelow(closing);
  if (!below || !isTopmostVisiblePage(closing) || !isMotionAllowed()) return;
  const reinsert = preparePageReinsertion(closing, below);
  getOrCreateTransition().unmounting = { closing, below, direction, reinsert };
}

function startAnimations({ opened, unmounting }: PageTransition): void {
  // Pages also unmount when another browser tab takes over the app, but their wrappers then stay in
  // the document. So a page has closed only if its wrapper has been removed.
  const hasClosed = unmounting?.closing.wrapper.isConnected === false;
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

function fadeIn({ page }: OpenedPage): void {
  page.animate([{ opacity: 0 }, { opacity: 1 }], FADE_TIMING);
}

/** Slides a page over the page below, which moves aside and stays visible until the end. */
function slideIn({ page, direction }: OpenedPage): void {
  const opening = findStackPage(page);
  const below = opening && getPageBelow(opening);
  if (!below) return;
  void slideTopmostPage(opening, [
    { transform: OFF_SCREEN_PAGE_TRANSFORM[direction] },
    { transform: 'none' },
  ]);
  const endOfAnimation = slide(below.page, [
    { transform: 'none' },
    { transform: COVERED_PAGE_TRANSFORM[direction] },
  ]);
  keepVisibleUntil(below, endOfAnimation);
}

/** Slides a closed page away, and moves the page below back to its place. */
function slideOut({ closing, below, direction, reinsert }: UnmountingPage): void {
  reinsert();
  void slideTopmostPage(closing, [
    { transform: 'none' },
    { transform: OFF_SCREEN_PAGE_TRANSFORM[direction] },
  ]).then(() => closing.wrapper.remove());
  void slide(below.page, [{ transform: COVERED_PAGE_TRANSFORM[direction] }, { transform: 'none' }]);
}

async function slideTopmostPage({ wrapper }: StackPage, keyframes: Keyframe[]): Promise<void> {
  // With this attribute, the style sheet (`ui/theme/global.css`) draws the page's shadow.
  wrapper.dataset.isMovingPage = '';
  await slide(wrapper, keyframes);
  delete wrapper.dataset.isMovingPage;
}

/**
 * Resolves at the end of the animation. Animate only `transform` here, because browsers then use
 * the GPU.
 */
async function slide(element: HTMLElement, keyframes: Keyframe[]): Promise<void> {
  // `finished` rejects if the animation is cancelled, which is not an error.
  await element.animate(keyframes, SLIDE_TIMING).finished.catch(() => undefined);
}
