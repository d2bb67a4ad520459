import { router, type Href } from 'expo-router';
import { interceptNextHistoryStep } from '@/ui/kit/navigation/browserHistory';

const BACK_TIMEOUT_MS = 5000;

/**
 * Works around a race condition in the router. To dismiss screens, the router has the browser go
 * back, waits 100 ms and then writes the new page's address. If the browser is slower, the address
 * replaces that of the page that is being left. The router then takes the browser's step for one of
 * the user, and shows the former page again.
 *
 * So this function remembers the address that the router writes. When the browser has gone back, it
 * hides that event from the router and writes the address again, now in the right place.
 */
function fixSlowBackNavigation(): void {
  const { history } = window;
  let writtenEntry: Parameters<History['replaceState']> | undefined;
  history.replaceState = (...entry) => {
    writtenEntry = entry;
    History.prototype.replaceState.apply(history, entry);
  };
  const stopListening = interceptNextHistoryStep(() => {
    stop();
    if (writtenEntry) history.replaceState(...writtenEntry);
    const isHandled = writtenEntry !== undefined;
    return isHandled;
  });
  const stop = () => {
    clearTimeout(timer);
    stopListening();
    // Uncovers the browser's own method.
    delete (history as Partial<History>).replaceState;
  };
  const timer = setTimeout(stop, BACK_TIMEOUT_MS);
}

/** Shows a screen and removes all screens before it, so that the user cannot go back. */
export function startOver(route: Href): void {
  if (router.canDismiss()) {
    fixSlowBackNavigation();
    router.dismissAll();
  }
  router.replace(route);
}
