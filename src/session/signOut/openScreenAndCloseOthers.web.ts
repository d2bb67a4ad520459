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

/** The arguments of the latest `replaceState` call since the router began to close screens. */
let writtenEntry: Parameters<History['replaceState']> | undefined;

const replaceState = window.history.replaceState.bind(window.history);
window.history.replaceState = (...entry) => {
  writtenEntry = entry;
  replaceState(...entry);
};

/**
 * Called after the browser has gone back. If the router did not wait for this, it has written the
 * new screen's URL into the wrong history entry. In that case, writes the URL into the current
 * entry, and returns true to hide the event from the router.
 */
function correctLateStepBack(): boolean {
  if (!writtenEntry) return false;
  replaceState(...writtenEntry);
  return true;
}

let timer: ReturnType<typeof setTimeout> | undefined;

function correctNextStepBackIfLate(): void {
  clearTimeout(timer);
  writtenEntry = undefined;
  // If the handler of an earlier call is still waiting, this call only extends its timeout, because
  // the same function is never added twice.
  const stop = interceptNextHistoryStep(correctLateStepBack);
  timer = setTimeout(stop, BROWSER_BACK_TIMEOUT_MS);
}

/** Opens a screen and closes all others, so that the user cannot go back to them. */
export function openScreenAndCloseOthers(route: Href): void {
  if (router.canDismiss()) {
    correctNextStepBackIfLate();
    router.dismissAll();
  }
  router.replace(route);
}
