import { duplicateFirstPage, leaveAppFromFirstPage } from './firstPageDuplicate';
import { interceptNextHistoryStep, setDefaultHistoryStepHandler } from './historySteps';
import { getNavigationApi } from './navigationApi';

/*
 * Lets open modals and forms with unsaved changes handle the browser's back button:
 *
 * 1. The user presses the back button. The browser goes back one page, which cannot be prevented.
 * 2. `handleHistoryStep` hides this step from the router, so the app still shows the same page.
 * 3. `undoHistoryStep` moves the browser forward again, and hides this step, too.
 * 4. `onBack` closes the modal, or asks whether to save the changes.
 */

/**
 * A position in the browser's history: an index, or a URL in browsers without the Navigation API.
 */
type BrowserHistoryPosition = number | string;

const getCurrentPosition = (): BrowserHistoryPosition =>
  getNavigationApi()?.currentEntry?.index ?? window.location.href;

/**
 * Returns how many pages the user has gone back from `position` (negative if forward). Without the
 * Navigation API, the direction and the distance are unknown, so each step counts as one page back.
 */
function countPagesGoneBack(position: BrowserHistoryPosition): number {
  const current = getCurrentPosition();
  if (typeof position === 'number' && typeof current === 'number') return position - current;
  return position === current ? 0 : 1;
}

interface BackButtonListener {
  onBack: () => void;
  isPageFocused: () => boolean;
  /** The position of the listener's page in the browser's history. */
  position: BrowserHistoryPosition;
}

const backButtonListeners = new Set<BackButtonListener>();

/**
 * Calls `onBack` when the user presses the browser's back button while the current page has focus.
 * The page then stays open. Returns a function that removes the listener.
 */
export function addBrowserBackButtonListener(
  onBack: () => void,
  isPageFocused: () => boolean,
): () => void {
  let listener: BackButtonListener | undefined;
  // The router adds a new page to the history only after the page has rendered, so wait before
  // reading the page's position.
  const timer = setTimeout(() => {
    // `duplicateFirstPage` can add a history entry, so call this function before reading the
    // position. It does nothing in browsers without the Navigation API.
    duplicateFirstPage();
    listener = { onBack, isPageFocused, position: getCurrentPosition() };
    backButtonListeners.add(listener);
  });
  return () => {
    clearTimeout(timer);
    if (listener) backButtonListeners.delete(listener);
  };
}

/**
 * Timeout for the `popstate` event of `history.go`. If there is no page to go to, browsers fire no
 * event, and the app would otherwise ignore the next press on the back button. This can happen
 * without the Navigation API, because the app then mistakes the forward button for the back button.
 */
const UNDO_TIMEOUT_MS = 1000;

/** Returns the browser to the page that the user was about to leave. */
function undoHistoryStep(pagesGoneBack: number): void {
  const stopIntercepting = interceptNextHistoryStep(() => true);
  setTimeout(stopIntercepting, UNDO_TIMEOUT_MS);
  window.history.go(pagesGoneBack);
}

/**
 * Handles a step back or forward in the browser's history. Returns whether to hide the step from
 * the router.
 */
function handleHistoryStep(): boolean {
  const listener = [...backButtonListeners].findLast(({ isPageFocused }) => isPageFocused());
  if (!listener) return leaveAppFromFirstPage();

  const pagesGoneBack = countPagesGoneBack(listener.position);
  // If the user has closed a newer page with the app's own back button, the browser is now back on
  // the page with the open modal or unsaved form. Return false to let the router handle this step.
  const hasReturnedToListener = pagesGoneBack === 0;
  if (hasReturnedToListener) return false;

  undoHistoryStep(pagesGoneBack);
  // Call `onBack` only for steps back. The forward button must not close a modal or a form.
  if (pagesGoneBack > 0) listener.onBack();
  return true;
}

setDefaultHistoryStepHandler(handleHistoryStep);
