import { router, type Href } from 'expo-router';
import { interceptNextHistoryStep } from '@/ui/kit/navigation/browserHistory';

const BROWSER_BACK_TIMEOUT_MS = 5000;

type HistoryEntry = Parameters<History['replaceState']>;

/**
 * Records the latest entry that the router writes into the browser's history, by replacing
 * `history.replaceState`. Call `stop` to restore the previous function.
 */
function recordUrlSetByRouter() {
  const { history } = window;
  const { replaceState } = history;
  let entry: HistoryEntry | undefined;
  history.replaceState = (...newEntry: HistoryEntry) => {
    entry = newEntry;
    replaceState.apply(history, newEntry);
  };
  return {
    getEntry: () => entry,
    stop: () => {
      history.replaceState = replaceState;
    },
  };
}

/** Stops the workaround `fixUrlAfterClosingScreens` if it is still active. */
let stopLastFix = () => {};

/**
 * Works around a race condition in Expo Router 57 (`createMemoryHistory`). To close screens, the
 * router lets the browser go back, waits at most 100 ms, and then writes the URL of the new screen
 * into the current history entry. If the browser needs longer to go back, the URL ends up in the
 * entry of the old screen. The router then mistakes the browser's late event for the user's back
 * button, and shows the old screen again.
 *
 * So when the browser has gone back, this function hides the event from the router, and writes the
 * URL again, now into the right entry.
 *
 * Remove this workaround once the router contains this fix: https://github.com/expo/expo/pull/50374
 */
function fixUrlAfterClosingScreens(): void {
  // Stop the previous call of this function if it is still waiting, because only one call at a time
  // can replace `history.replaceState`.
  stopLastFix();
  const recorder = recordUrlSetByRouter();
  const stop = () => {
    clearTimeout(timer);
    stopListening();
    recorder.stop();
  };
  const stopListening = interceptNextHistoryStep(() => {
    stop();
    const entry = recorder.getEntry();
    if (entry) window.history.replaceState(...entry);
    const hidesEventFromRouter = entry !== undefined;
    return hidesEventFromRouter;
  });
  const timer = setTimeout(stop, BROWSER_BACK_TIMEOUT_MS);
  stopLastFix = stop;
}

/** Opens a screen and closes all others, so that the user cannot go back to them. */
export function openScreenAndCloseOthers(route: Href): void {
  if (router.canDismiss()) {
    fixUrlAfterClosingScreens();
    router.dismissAll();
  }
  router.replace(route);
}
