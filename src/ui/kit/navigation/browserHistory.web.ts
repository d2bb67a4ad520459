/*
 * Lets open modals and forms with unsaved changes handle the browser's back button. Browsers cannot
 * cancel a step in their history. So after the step, `handlePopState` hides the event from the
 * router, and moves the browser back to the page that the user was about to leave.
 */

/** The part of the browser's Navigation API that the app uses. Some browsers do not support it. */
interface NavigationApi {
  currentEntry: { index: number } | null;
  entries: () => { sameDocument: boolean }[];
}

const getNavigationApi = () => (window as { navigation?: NavigationApi }).navigation;

/**
 * A position in the browser's history: an index, or a URL in browsers without the Navigation API.
 */
type BrowserHistoryPosition = number | string;

const getCurrentPosition = (): BrowserHistoryPosition =>
  getNavigationApi()?.currentEntry?.index ?? window.location.href;

/**
 * Returns how many pages the user has gone back from `position`. The number is negative if the user
 * has gone forward. Without the Navigation API, the direction and the distance are unknown, so each
 * step counts as one page back.
 */
function countPagesGoneBack(position: BrowserHistoryPosition): number {
  const current = getCurrentPosition();
  if (typeof position === 'number' && typeof current === 'number') return position - current;
  return position === current ? 0 : 1;
}

/**
 * The position of the original history entry of the app's first page. `preventExitOnBackButton`
 * adds a second entry for this page, so a user who goes back to the original entry wants to leave
 * the app.
 */
let duplicatedPosition: number | undefined;

/**
 * Adds a second history entry for the first page of a visit. When the user goes back from that
 * page, the browser then fires an event instead of leaving the app.
 */
function preventExitOnBackButton(): void {
  const navigation = getNavigationApi();
  const position = navigation?.currentEntry?.index;
  if (position === undefined || navigation?.entries()[position - 1]?.sameDocument) return;
  window.history.pushState(window.history.state, '');
  duplicatedPosition = position;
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
    preventExitOnBackButton();
    listener = { onBack, isPageFocused, position: getCurrentPosition() };
    backButtonListeners.add(listener);
  });
  return () => {
    clearTimeout(timer);
    if (listener) backButtonListeners.delete(listener);
  };
}

/**
 * Handlers for the steps that the app itself makes in the browser's history, for example with
 * `history.back()`. Each handler is called for one step, in the order in which the handlers were
 * added. A handler returns true to hide its step from the router.
 */
const historyStepInterceptors = new Set<() => boolean>();

/**
 * Calls `handler` once, for the next step that the browser makes in its history. If `handler`
 * returns true, the router and all other listeners ignore that step. Returns a function that
 * removes the handler.
 */
export function interceptNextHistoryStep(handler: () => boolean): () => void {
  historyStepInterceptors.add(handler);
  return () => void historyStepInterceptors.delete(handler);
}

/**
 * Max time that the browser needs to undo a history step. During this time, the app ignores the
 * next step, because it is the undo. Later steps come from the user.
 *
 * Sometimes the undo never happens. Without the Navigation API, the app cannot recognise the
 * forward button, and undoes each step by going forward. If the user has gone forward to the last
 * page of the history, this has no effect.
 */
const UNDO_NAVIGATION_TIMEOUT_MS = 1000;

/** Moves the browser back to the page that the user was about to leave. */
function undoBrowserNavigation(distance: number): void {
  const stopIntercepting = interceptNextHistoryStep(() => true);
  setTimeout(stopIntercepting, UNDO_NAVIGATION_TIMEOUT_MS);
  window.history.go(distance);
}

/** Handles each step in the browser's history before the router does. */
function handlePopState(event: PopStateEvent): void {
  const [handleAppStep] = historyStepInterceptors;
  if (handleAppStep) {
    historyStepInterceptors.delete(handleAppStep);
    if (handleAppStep()) {
      event.stopImmediatePropagation();
      return;
    }
  }

  const listener = [...backButtonListeners].findLast(({ isPageFocused }) => isPageFocused());
  // `pagesGoneBack` is 0 if the browser has just returned to the listener's own page. This happens
  // if the user leaves a newer page with the app's own back button. There is nothing to undo then.
  const pagesGoneBack = listener ? countPagesGoneBack(listener.position) : 0;
  if (listener && pagesGoneBack !== 0) {
    event.stopImmediatePropagation();
    undoBrowserNavigation(pagesGoneBack);
    // The forward button has no effect while a modal is open or a form has unsaved changes.
    if (pagesGoneBack > 0) listener.onBack();
  } else if (duplicatedPosition === getCurrentPosition()) {
    // The user wants to leave the app, but the first page has two entries in the browser's history
    // (`preventExitOnBackButton`). So go back a second time.
    event.stopImmediatePropagation();
    duplicatedPosition = undefined;
    window.history.back();
  }
}

// The router listens to the same event, but not in the capturing phase, so this listener runs first.
window.addEventListener('popstate', handlePopState, true);
