/*
 * The navigator hides each page that is covered by another page. The style sheet
 * (`ui/theme/global.css`) still shows a covered page if its frame has the attribute
 * `data-stays-visible`.
 */

/** The frames of covered pages that are still moving aside while another page slides over them. */
const slidingPageFrames = new Set<HTMLElement>();

export function keepPageFrameVisible(pageFrame: HTMLElement): void {
  pageFrame.dataset.staysVisible = '';
}

function letNavigatorHidePageFrame(pageFrame: HTMLElement): void {
  delete pageFrame.dataset.staysVisible;
}

/** Keeps a covered page visible until its animation has ended. `slide` must not reject. */
export async function showPageFrameWhileSliding(
  pageFrame: HTMLElement,
  slide: () => Promise<unknown>,
): Promise<void> {
  keepPageFrameVisible(pageFrame);
  slidingPageFrames.add(pageFrame);
  await slide();
  slidingPageFrames.delete(pageFrame);
  letNavigatorHidePageFrame(pageFrame);
}

/**
 * Hides a covered page. If the page is still moving aside, `showPageFrameWhileSliding` hides the page
 * after the animation.
 */
export function hidePageFrameUnlessSliding(pageFrame: HTMLElement): void {
  if (!slidingPageFrames.has(pageFrame)) letNavigatorHidePageFrame(pageFrame);
}
