/*
 * The navigator wraps each page in an element, which is called its frame here. All frames are
 * siblings, in the order in which the pages were opened.
 */

/**
 * Returns the frame of a page, which is the navigator's element around the page. Only frames have
 * siblings, so goes up to the first element with the given sibling.
 */
function findFrameWithSibling(
  page: HTMLElement,
  sibling: 'previousElementSibling' | 'nextElementSibling',
): HTMLElement {
  let frame = page;
  while (frame.parentElement && !frame[sibling]) frame = frame.parentElement;
  return frame;
}

/** Returns the frame of the front page. The frames of the pages below come before it. */
export const findFrontPageFrame = (page: HTMLElement): HTMLElement =>
  findFrameWithSibling(page, 'previousElementSibling');

/** Returns the frame of a covered page. The frame of the page above comes after it. */
export const findCoveredPageFrame = (page: HTMLElement): HTMLElement =>
  findFrameWithSibling(page, 'nextElementSibling');

export interface PageWithFrame {
  frame: HTMLElement;
  page: HTMLElement;
}

/** Returns the page that the given frame covers, if there is one. */
export function getPageBelow(frontFrame: Element): PageWithFrame | undefined {
  const frame = frontFrame.previousElementSibling as HTMLElement | null;
  const page = frame?.querySelector<HTMLElement>('[data-page]');
  return frame && page ? { frame, page } : undefined;
}

/**
 * Whether this frame contains the page that the user sees. Later frames in the document cover
 * earlier frames, but the frames of preloaded pages are hidden.
 */
export function isTopVisibleFrame(frame: Element): boolean {
  for (let next = frame.nextElementSibling; next; next = next.nextElementSibling) {
    if (next.checkVisibility()) return false;
  }
  return frame.checkVisibility();
}
