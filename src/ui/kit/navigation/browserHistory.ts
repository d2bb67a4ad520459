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
type HistoryPosition = number | string;

export interface BackListener {
  /** Called when the user goes back. The page stays open. */
  onBack: () => void;
  isPageFocused: () => boolean;
  /**
   * Position of the listener's page. Missing until the router has added the page to the history.
   */
  position?: HistoryPosition;
}

export const getHistoryPosition = (): HistoryPosition =>
  getNavigationApi()?.currentEntry?.index ?? window.location.href;

const backListeners: BackListener[] = [];

export function addBackListener(listener: BackListener): () => void {
  backListeners.push(listener);
  return () => void backListeners.splice(backListeners.indexOf(listener), 1);
}

/**
 * The position of the history entry that `duplicateFirstHistoryEntry` has duplicated. Undefined
 * again after the user has gone back from the duplicate.
 */
let duplicatedPosition: number | undefined;

/**
 * Lets the app notice when the user goes back from the first page of a visit. Without a duplicate
 * of that page's history entry, the browser would leave the app before any event fires.
 */
export function duplicateFirstHistoryEntry(): void {
  const navigation = getNavigationApi();
  const position = navigation?.currentEntry?.index;
  if (position === undefined || navigation?.entries()[position - 1]?.sameDocument) return;
  window.history.pushState(window.history.state, '');
  duplicatedPosition = position;
}

/**
 * Whether the next `popstate` event is caused by `returnToPosition`, not by the user. Cleared by
 * that event.
 */
let isReturningToPosition = false;

/** Moves the browser back to the page that the user was about to leave. */
function returnToPosition(position: HistoryPosition, current: HistoryPosition): void {
  const distance =
    typeof current === 'number' && typeof position === 'number' ? position - current : 1;
  isReturningToPosition = true;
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
 * Runs after the browser has moved in its history. `stopImmediatePropagation` hides the event from
 * the router, so the page stays on the screen.
 */
function handlePopState(event: PopStateEvent): void {
  if (nextStepHandler?.()) {
    event.stopImmediatePropagation();
    return;
  }
  if (isReturningToPosition) {
    isReturningToPosition = false;
    event.stopImmediatePropagation();
    return;
  }
  const position = getHistoryPosition();
  const listener = backListeners.findLast(({ isPageFocused }) => isPageFocused());
  // The browser has gone back from the listener's page, so return to that page. If the position is
  // the same, the router has already returned there itself.
  if (listener?.position !== undefined && listener.position !== position) {
    event.stopImmediatePropagation();
    returnToPosition(listener.position, position);
    listener.onBack();
  } else if (duplicatedPosition === position) {
    // The user wants to leave the app. The previous history entry is only a duplicate of this page,
    // so skip it.
    event.stopImmediatePropagation();
    duplicatedPosition = undefined;
    window.history.back();
  }
}

// Event listeners run in the order in which they were added. Load this module before the router, so
// that this listener runs first.
if (typeof window !== 'undefined') window.addEventListener('popstate', handlePopState);
