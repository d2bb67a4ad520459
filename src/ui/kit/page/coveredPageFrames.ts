/*
 * The navigator hides each page that is covered by another page. The style sheet
 * (`ui/theme/global.css`) still shows a covered page if its frame has the attribute
 * `data-stays-visible`.
 */

/** The frames of covered pages that are still moving aside while another page slides over them. */
const animatingPageWrappers = new Set<HTMLElement>();

export function keepCoveredPageWrapperVisible(pageWrapper: HTMLElement): void {
  pageWrapper.dataset.staysVisible = '';
}

function hideCoveredPageWrapper(pageWrapper: HTMLElement): void {
  delete pageWrapper.dataset.staysVisible;
}

/** Keeps a covered page visible until its animation has ended. `runAnimation` must not reject. */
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
 * Hides a covered page. If the page is still moving aside, `showPageWrapperDuringAnimation` hides the page
 * after the animation.
 */
export function hidePageWrapperUnlessAnimating(pageWrapper: HTMLElement): void {
  if (!animatingPageWrappers.has(pageWrapper)) hideCoveredPageWrapper(pageWrapper);
}
