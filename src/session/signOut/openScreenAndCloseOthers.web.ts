import { router, type Href } from 'expo-router';
import { interceptNextHistoryStep } from '@/ui/kit/navigation/historySteps';

/*
 * Works around a race condition in Expo Router 57 (`createMemoryHistory`). To close screens, the
 * router lets the browser go back, waits at most 100 ms, and then writes the URL of the new screen
 * into the current history entry. If the browser needs longer to go back, the URL ends up in the
 * entry of the old screen. The router then mistakes the browser's late event for the user's back
 * button, and shows the old screen again.
 *
 * Remove this workaround once the router contains this fix: https://github.com/expo/expo/pull/50374
 */

const BROWSER_BACK_TIMEOUT_MS = 5000;

/** Ends the correction in progress. Undefined if there is none. */
let stopCorrecting: (() => void) | undefined;

/**
 * Call this before the router closes screens. If the browser then goes back too late, writes the URL
 * of the new screen again, into the correct history entry, and hides the browser's event from the
 * router.
 */
function correctNextStepBackIfLate(): void {
  stopCorrecting?.();
  const { history } = window;
  const { replaceState } = history;
  /** What the router has written since it began to close screens. */
  let writtenEntry: Parameters<History['replaceState']> | undefined;
  history.replaceState = (...entry) => {
    writtenEntry = entry;
    replaceState.apply(history, entry);
  };
  const stopIntercepting = interceptNextHistoryStep(() => {
    stopCorrecting?.();
    if (!writtenEntry) return false;
    replaceState.apply(history, writtenEntry);
    return true;
  });
  const timer = setTimeout(() => stopCorrecting?.(), BROWSER_BACK_TIMEOUT_MS);
  stopCorrecting = () => {
    clearTimeout(timer);
    stopIntercepting();
    history.replaceState = replaceState;
    stopCorrecting = undefined;
  };
}

/** Opens a screen and closes all others, so that the user cannot go back to them. */
export function openScreenAndCloseOthers(route: Href): void {
  if (router.canDismiss()) {
    correctNextStepBackIfLate();
    router.dismissAll();
  }
  router.replace(route);
}
