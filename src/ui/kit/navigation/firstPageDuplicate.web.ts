import { getNavigationApi } from './navigationApi';

/*
 * When the user goes back from the first page of a visit, browsers leave the app without an event.
 * An open modal could then not handle the back button. So this file adds a second history entry for
 * the first page: the browser then goes from the second entry to the first one, and fires an event.
 */

/**
 * A part of `history.state`, which survives a reload. `hasDuplicate` marks the original of the two
 * history entries for the first page.
 */
interface FirstPageState {
  hasDuplicate?: boolean;
}

/**
 * Adds a second history entry for the first page of the visit, if the user is on this page and it
 * has only one entry. Does nothing in browsers without the Navigation API.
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
