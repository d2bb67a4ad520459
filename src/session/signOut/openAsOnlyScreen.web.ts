import { router, type Href } from 'expo-router';
import { interceptNextHistoryStep } from '@/ui/kit/navigation/browserHistory';

const BROWSER_BACK_TIMEOUT_MS = 5000;

let stopEarlierFix = () => {};

/**
 * Works around a race condition in the router. To close screens, the router calls `history.back()`,
 * waits 100 ms and then writes the URL of the new screen into the current history entry. If the
 * browser needs longer to go back, the URL ends up in the entry of the old screen. The router then
 * mistakes the browser's late event for the user's back button, and shows the old screen again.
 * This function remembers the URL that the router writes. When the browser has gone back, the
 * function hides the event from the router and writes the URL again, now into the right entry.
 */
function fixSlowBackNavigation(): void {
  const { history } = window;
  let writtenEntry: Parameters<History['replaceState']> | undefined;
  // If an earlier call of this function is still waiting, stop it first. Otherwise, it would later
  // remove the new override of `replaceState`.
  stopEarlierFix();
  history.replaceState = (...entry) => {
    writtenEntry = entry;
    History.prototype.replaceState.apply(history, entry);
  };
  const stopListening = interceptNextHistoryStep(() => {
    stop();
    if (writtenEntry) history.replaceState(...writtenEntry);
    const hidesEventFromRouter = writtenEntry !== undefined;
    return hidesEventFromRouter;
  });
  const timer = setTimeout(stop, BROWSER_BACK_TIMEOUT_MS);
  stopEarlierFix = stop;

  function stop(): void {
    clearTimeout(timer);
    stopListening();
    // Remove the override, so that the browser's own method is used again.
    delete (history as Partial<History>).replaceState;
  }
}

/** Opens a screen and closes all others, so that the user cannot go back to them. */
export function openAsOnlyScreen(route: Href): void {
  if (router.canDismiss()) {
    fixSlowBackNavigation();
    router.dismissAll();
  }
  router.replace(route);
}
