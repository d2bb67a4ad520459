/*
 * The navigator hides each page that is covered by another page. The style sheet
 * (`ui/theme/global.css`) still shows a covered page if its frame has the attribute
 * `data-stays-visible`.
 */

/** The frames of covered pages that are still moving aside while another page slides over them. */
const slidingFrames = new Set<HTMLElement>();

export function keepFrameVisible(frame: HTMLElement): void {
  frame.dataset.staysVisible = '';
}

function letNavigatorHideFrame(frame: HTMLElement): void {
  delete frame.dataset.staysVisible;
}

/** Keeps a covered page visible until its animation has ended. `slide` must not reject. */
export async function showFrameWhileSliding(
  frame: HTMLElement,
  slide: () => Promise<unknown>,
): Promise<void> {
  keepFrameVisible(frame);
  slidingFrames.add(frame);
  await slide();
  slidingFrames.delete(frame);
  letNavigatorHideFrame(frame);
}

/**
 * Hides a covered page. If the page is still moving aside, `showFrameWhileSliding` hides the page
 * after the animation.
 */
export function hideFrameUnlessSliding(frame: HTMLElement): void {
  if (!slidingFrames.has(frame)) letNavigatorHideFrame(frame);
}
