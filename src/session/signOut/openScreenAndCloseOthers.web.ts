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

/**
 * The arguments of the latest `replaceState` call since the router began to close screens. Needed
 * to repeat the call if it has changed the history entry of a closed screen.
 */
let writtenEntry: Parameters<History['replaceState']> | undefined;

const replaceState = window.history.replaceState.bind(window.history);
window.history.replaceState = (...entry) => {
  writtenEntry = entry;
  replaceState(...entry);
};

/**
 * Handles the browser's `popstate` event. If the router has already written the new screen's URL,
 * writes the URL again, into the correct history entry, and returns true to hide the event from the
 * router.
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
  // If `correctLateStepBack` is still registered from an earlier call, it is not registered twice.
  // Only its timeout restarts.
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
