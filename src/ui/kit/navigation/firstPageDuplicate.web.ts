import { getNavigationApi } from './navigationApi';

/*
 * When the user goes back from the first page of a visit, browsers leave the app without an event.
 * An open modal could then not handle the back button. So this file adds a second history entry for
 * the first page: the browser then goes from the second entry to the first one, and fires an event.
 */

/**
 * Marks the first of the two entries in `history.state`, which survives a reload of the page, like
 * the entries themselves.
 */
interface FirstPageState {
  hasDuplicate?: boolean;
}

/** Adds the second history entry, if the current page is the first one and has only one entry. */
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
 * Leaves the app if the browser has just gone back from the second entry of the first page to the
 * first one. The page has not changed, but the user wanted to leave it. Returns whether the browser
 * leaves the app.
 */
export function leaveAppFromFirstPage(): boolean {
  const { hasDuplicate, ...state } = (window.history.state ?? {}) as FirstPageState;
  if (!hasDuplicate) return false;
  // Remove the mark, because the browser stays here if there is nothing to go back to.
  window.history.replaceState(state, '');
  window.history.back();
  return true;
}
