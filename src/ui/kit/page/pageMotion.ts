import { likesMotion } from './likesMotion';

const MOTION: KeyframeAnimationOptions = {
  duration: 280,
  easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)',
};
const FADE: KeyframeAnimationOptions = { duration: 160, easing: 'ease-out' };

type Direction = 'sideways' | 'upwards';

const START = { sideways: 'translateX(100%)', upwards: 'translateY(100%)' };
/** The page below gives way a little. */
const ASIDE = { sideways: 'translateX(-24%)', upwards: 'none' };

/** The navigator's own element for a page, which stands beside those of the other pages. */
function getFrame(page: HTMLElement): HTMLElement {
  let frame = page;
  while (frame.parentElement && !frame.previousElementSibling) frame = frame.parentElement;
  return frame;
}

/** The page below another one, which gives way to it. */
function getPageBelow(front: Element): { frame: HTMLElement; page: HTMLElement } | undefined {
  const frame = front.previousElementSibling as HTMLElement | null;
  const page = frame?.querySelector<HTMLElement>('[data-page]');
  return frame && page ? { frame, page } : undefined;
}

/** Pages that wait unseen stand behind the one in view. */
function isLastInView(frame: Element): boolean {
  for (let next = frame.nextElementSibling; next; next = next.nextElementSibling) {
    if (next.checkVisibility()) return false;
  }
  return frame.checkVisibility();
}

/** Covered pages that are still in view. */
const leaving = new Set<HTMLElement>();

/**
 * The navigator hides a page as soon as another one covers it; the style sheet has it stay. It must
 * do so before the other one is measured, or the browser would lay out the whole page anew.
 */
export function stayBelow(page: HTMLElement): void {
  let frame = page;
  while (frame.parentElement && !frame.nextElementSibling) frame = frame.parentElement;
  frame.dataset.givesWay = '';
  // By then it is known whether the other one comes with a motion.
  queueMicrotask(() => {
    if (!leaving.has(frame)) delete frame.dataset.givesWay;
  });
}

async function giveWay(
  { frame, page }: { frame: HTMLElement; page: HTMLElement },
  direction: Direction,
): Promise<void> {
  frame.dataset.givesWay = '';
  leaving.add(frame);
  const end = { transform: ASIDE[direction] };
  await page.animate([{ transform: 'none' }, end], MOTION).finished.catch(() => undefined);
  leaving.delete(frame);
  delete frame.dataset.givesWay;
}

/** Its shadow is the style sheet's: browsers move nothing by itself that also changes its looks. */
async function moveFront(frame: HTMLElement, frames: Keyframe[]): Promise<void> {
  frame.dataset.isInFront = '';
  await frame.animate(frames, MOTION).finished.catch(() => undefined);
  delete frame.dataset.isInFront;
}

/** A page that was taken away just now; another one may come in its place. */
let removed: HTMLElement | undefined;

/** Has a page that was just drawn come in over the one below it. */
export function enter(page: HTMLElement, direction: Direction): void {
  const isReplacement = removed !== undefined;
  removed = undefined;
  if (!likesMotion()) return;
  if (isReplacement) {
    page.animate([{ opacity: 0 }, { opacity: 1 }], FADE);
    return;
  }
  const frame = getFrame(page);
  const below = getPageBelow(frame);
  if (!below) return;
  void moveFront(frame, [{ transform: START[direction] }, { transform: 'none' }]);
  void giveWay(below, direction);
}

/**
 * Has a page that React is about to take away go out over the one below it. Its elements come back
 * for as long as that takes, with their lists where they were.
 */
export function exit(page: HTMLElement, direction: Direction): void {
  const frame = getFrame(page);
  const below = getPageBelow(frame);
  const navigator = frame.parentElement;
  if (!navigator || !below || !isLastInView(frame) || !likesMotion()) return;

  const scrolled = Array.from(frame.querySelectorAll('*'))
    .filter(({ scrollTop, scrollLeft }) => scrollTop !== 0 || scrollLeft !== 0)
    .map((element) => ({ element, top: element.scrollTop, left: element.scrollLeft }));
  removed = frame;

  // By then the page is gone, and whatever replaces it has come.
  queueMicrotask(() => {
    if (removed !== frame) return;
    removed = undefined;
    if (frame.isConnected) return;
    frame.inert = true;
    frame.ariaHidden = 'true';
    navigator.append(frame);
    scrolled.forEach(({ element, top, left }) => {
      element.scrollTop = top;
      element.scrollLeft = left;
    });
    const motion = moveFront(frame, [{ transform: 'none' }, { transform: START[direction] }]);
    void motion.then(() => frame.remove());
    below.page.animate([{ transform: ASIDE[direction] }, { transform: 'none' }], MOTION);
  });
}
