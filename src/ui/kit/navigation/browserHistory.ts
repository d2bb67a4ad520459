/*
 * Lets open modals and forms with unsaved changes handle the browser's back button. Browsers cannot
 * prevent a step in their history. So after the step, `handlePopState` hides the event from the
 * router, moves the browser to where it was, and calls the listener.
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

export interface BrowserBackButtonListener {
  /** Called when the user goes back. The page stays open. */
  onBack: () => void;
  isPageFocused: () => boolean;
  /**
   * The position of the page in the browser's history. Missing until the router has added the page
   * to the history.
   */
  position?: BrowserHistoryPosition;
}

export const getBrowserHistoryPosition = (): BrowserHistoryPosition =>
  getNavigationApi()?.currentEntry?.index ?? window.location.href;

const browserBackButtonListeners: BrowserBackButtonListener[] = [];

export function addBrowserBackButtonListener(listener: BrowserBackButtonListener): () => void {
  browserBackButtonListeners.push(listener);
  return () =>
    void browserBackButtonListeners.splice(browserBackButtonListeners.indexOf(listener), 1);
}

/**
 * The app's first page has two entries in the browser's history, and this is the position of the
 * older one. A user who goes back to this position wants to leave the app.
 */
let duplicatedPosition: number | undefined;

/**
 * Adds a second history entry for the first page of a visit. When the user goes back from that
 * page, the browser then fires an event instead of leaving the app.
 */
export function preventExitOnBackButton(): void {
  const navigation = getNavigationApi();
  const position = navigation?.currentEntry?.index;
  if (position === undefined || navigation?.entries()[position - 1]?.sameDocument) return;
  window.history.pushState(window.history.state, '');
  duplicatedPosition = position;
}

/**
 * Whether `returnToBrowserHistoryPosition` is moving the browser. If so, the next `popstate` event does not come
 * from the user. That event resets this flag.
 */
let isReturningInBrowserHistory = false;

/** Moves the browser back to the page that the user was about to leave. */
function returnToBrowserHistoryPosition(
  position: BrowserHistoryPosition,
  current: BrowserHistoryPosition,
): void {
  const distance =
    typeof current === 'number' && typeof position === 'number' ? position - current : 1;
  isReturningInBrowserHistory = true;
  window.history.go(distance || 1);
}

let nextStepHandler: (() => boolean) | undefined;

/**
 * Calls `handler` the next time that the browser moves in its history. If `handler` returns true,
 * the router and all other listeners ignore that step. Returns a function that removes the handler.
 */
export function interceptNextHistoryStep(handler: () => boolean): () => void {
  nextStepHandler = handler;
  return () => {
    if (nextStepHandler === handler) nextStepHandler = undefined;
  };
}

/**
 * Handles the browser's back and forward buttons before the router does. If an open modal handles
 * the back button, `stopImmediatePropagation` hides the event from the router, so that only the
 * modal closes, and not the page.
 */
function handlePopState(event: PopStateEvent): void {
  if (nextStepHandler?.()) {
    event.stopImmediatePropagation();
    return;
  }
  if (isReturningInBrowserHistory) {
    isReturningInBrowserHistory = false;
    event.stopImmediatePropagation();
    return;
  }
  const position = getBrowserHistoryPosition();
  const listener = browserBackButtonListeners.findLast(({ isPageFocused }) => isPageFocused());
  // The page of `listener` handles the back button itself, but browsers cannot cancel a step back,
  // so return to that page. If both positions are equal, the app itself has gone back to the page,
  // and there is nothing to undo.
  if (listener?.position !== undefined && listener.position !== position) {
    event.stopImmediatePropagation();
    returnToBrowserHistoryPosition(listener.position, position);
    listener.onBack();
  } else if (duplicatedPosition === position) {
    // The user wants to leave the app, but the first page has two entries in the browser's history
    // (`preventExitOnBackButton`). So go back a second time.
    event.stopImmediatePropagation();
    duplicatedPosition = undefined;
    window.history.back();
  }
}

// Load this module before the router. This listener then runs before the router's listener, and can
// hide events from the router.
if (typeof window !== 'undefined') window.addEventListener('popstate', handlePopState);
