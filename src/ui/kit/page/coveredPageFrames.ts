/*
 * The navigator hides each page that is covered by another page. The style sheet
 * (`ui/theme/global.css`) still shows a covered page if the navigator's element around the page has
 * the attribute `data-stays-visible`.
 */

/** Covered pages that must stay visible until their animation has ended. */
const animatingPageWrappers = new Set<HTMLElement>();

export function keepCoveredPageWrapperVisible(pageWrapper: HTMLElement): void {
  pageWrapper.dataset.staysVisible = '';
}

function hideCoveredPageWrapper(pageWrapper: HTMLElement): void {
  delete pageWrapper.dataset.staysVisible;
}

/**
 * Keeps a page visible while another page slides over it. If `runAnimation` rejected, the covered
 * page would never be hidden.
 */
export async function showPageWrapperDuringAnimation(
  pageWrapper: HTMLElement,
  runAnimation: () => Promise<unknown>,
): Promise<void> {
  keepCoveredPageWrapperVisible(pageWrapper);
  animatingPageWrappers.add(pageWrapper);
  await runAnimation();
  animatingPageWrappers.delete(pageWrapper);
  hideCoveredPageWrapper(pageWrapper);
}

/**
 * Hides a covered page. If the page is still moving aside, `showPageWrapperDuringAnimation` hides
 * the page after the animation.
 */
export function hidePageWrapperUnlessAnimating(pageWrapper: HTMLElement): void {
  if (!animatingPageWrappers.has(pageWrapper)) hideCoveredPageWrapper(pageWrapper);
}
