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

/** Stops waiting for a late step back of the browser. Undefined while nothing is waiting. */
let stopCorrecting: (() => void) | undefined;

/**
 * Corrects the browser history if the browser goes back too late: writes the URL of the new screen
 * again, into the correct history entry, and hides the browser's event from the router. Call this
 * before the router closes screens.
 */
function correctNextStepBackIfLate(): void {
  stopCorrecting?.();
  const { history } = window;
  const { replaceState } = history;
  /** The arguments of the router's last `replaceState` call since it began to close screens. */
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
