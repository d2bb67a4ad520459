import { getNavigationApi } from './navigationApi';

/*
 * When the user goes back from the first page of a visit, browsers leave the app without an event.
 * An open modal could then not handle the back button. So this file adds a second history entry for
 * the first page: the browser then goes from the second entry to the first one, and fires an event.
 */

/**
 * The flag is on the original history entry of the first page, not on the duplicate. Stored in
 * `history.state`, because the duplicate entry also survives a reload.
 */
interface FirstPageState {
  hasDuplicate?: boolean;
}

/**
 * If the current page is the first page of the visit, adds a second history entry for it, unless
 * the page already has one. The back button then fires an event instead of leaving the app. Does
 * nothing in browsers without the Navigation API.
 */
export function duplicateFirstPage(): void {
  const navigation = getNavigationApi();
  const index = navigation?.currentEntry?.index;
  if (index === undefined) return;
  const isFirstPage = !navigation?.entries()[index - 1]?.sameDocument;
  if (!isFirstPage) return;
  const { state } = window.history;
  window.history.replaceState({ ...state, hasDuplicate: true } satisfies FirstPageState, '');
  window.history.pushState(state, '');
}

/**
 * Leaves the app if the user has pressed the back button on the first page. That page has two
 * history entries, so the browser must go back twice. Returns false if there is nothing to do.
 */
export function leaveAppFromFirstPage(): boolean {
  const { hasDuplicate, ...state } = (window.history.state ?? {}) as FirstPageState;
  if (!hasDuplicate) return false;
  // If there is no earlier page, the browser stays here. Remove the flag, so that a later return to
  // this page is handled normally.
  window.history.replaceState(state, '');
  window.history.back();
  return true;
}
