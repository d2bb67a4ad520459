import { router, type Href } from 'expo-router';
import { hearNextStep } from '@/ui/kit/navigation/browserSteps';

/** A step back that takes longer than this is none. */
const LONGEST_STEP_MS = 5000;

/**
 * The router waits 100 ms for the browser to step back, and then writes the new page over the entry
 * that the browser is about to leave. A later step looks to it like one of its user, back to the page
 * that was there: so the router does not hear of it, and the new page is written where it belongs.
 */
function followSlowStep(): void {
  const { history } = window;
  let written: Parameters<History['replaceState']> | undefined;
  history.replaceState = (...entry) => {
    written = entry;
    History.prototype.replaceState.apply(history, entry);
  };
  const endHearing = hearNextStep(() => {
    stop();
    if (written) history.replaceState(...written);
    return !!written;
  });
  const stop = () => {
    clearTimeout(timer);
    endHearing();
    // What is left is the browser's own.
    delete (history as Partial<History>).replaceState;
  };
  const timer = setTimeout(stop, LONGEST_STEP_MS);
}

/** Shows a screen that has no way back to those before it. */
export function startOver(route: Href): void {
  if (router.canDismiss()) {
    followSlowStep();
    router.dismissAll();
  }
  router.replace(route);
}
