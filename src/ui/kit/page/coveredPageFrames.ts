/*
 * The navigator hides each page that is covered by another page. The style sheet
 * (`ui/theme/global.css`) still shows a covered page if the navigator's element around the page has
 * the attribute `data-stays-visible`.
 */

/** Covered pages that must stay visible until their animation has ended. */
const animatingPageWrappers = new Set<HTMLElement>();

export function keepPreviousPageVisible(pageWrapper: HTMLElement): void {
  pageWrapper.dataset.staysVisible = '';
}

function hidePreviousPage(pageWrapper: HTMLElement): void {
  delete pageWrapper.dataset.staysVisible;
}

/**
 * Keeps a covered page visible while another page slides over it. `runAnimation` must never reject,
 * because the covered page would then stay visible forever.
 */
export async function showPreviousPageDuringTransition(
  pageWrapper: HTMLElement,
  runAnimation: () => Promise<unknown>,
): Promise<void> {
  keepPreviousPageVisible(pageWrapper);
  animatingPageWrappers.add(pageWrapper);
  await runAnimation();
  animatingPageWrappers.delete(pageWrapper);
  hidePreviousPage(pageWrapper);
}

/**
 * Hides a covered page. If the page is still moving aside, `showPreviousPageDuringTransition` hides
 * the page after the animation.
 */
export function hidePreviousPageUnlessAnimating(pageWrapper: HTMLElement): void {
  if (!animatingPageWrappers.has(pageWrapper)) hidePreviousPage(pageWrapper);
}
