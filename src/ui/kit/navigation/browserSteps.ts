/** The part of the browser's own interface that is needed here; some lack it. */
interface BrowserNavigation {
  currentEntry: { index: number } | null;
  entries: () => { sameDocument: boolean }[];
}

const getNavigation = () => (window as { navigation?: BrowserNavigation }).navigation;

export interface StepListener {
  hear: () => void;
  isInView: () => boolean;
  /** Its page's place in the browser's history, or its address where the browser tells no place. */
  place?: number | string;
}

export const getPlace = (): number | string =>
  getNavigation()?.currentEntry?.index ?? window.location.href;

const listeners: StepListener[] = [];

export function addStepListener(listener: StepListener): () => void {
  listeners.push(listener);
  return () => void listeners.splice(listeners.indexOf(listener), 1);
}

/** Where the first page stands that has a double above it. */
let placeOfDouble: number | undefined;

/** A step back from the page with which the visit began would leave the app before it is heard. */
export function makeRoomToStepBack(): void {
  const navigation = getNavigation();
  const place = navigation?.currentEntry?.index;
  if (place === undefined || navigation?.entries()[place - 1]?.sameDocument) return;
  window.history.pushState(window.history.state, '');
  placeOfDouble = place;
}

let isReturning = false;

const countSteps = (from: number | string, to: number | string) =>
  typeof from === 'number' && typeof to === 'number' ? to - from : 1;

let nextHearer: (() => boolean) | undefined;

/** The next step is first heard here, which answers whether it is nobody else's. Gives its end. */
export function hearNextStep(hear: () => boolean): () => void {
  nextHearer = hear;
  return () => {
    if (nextHearer === hear) nextHearer = undefined;
  };
}

/**
 * By now the address is that of the other page. When a listener claims the step, the router must
 * not hear of it, and the browser returns to where it was.
 */
function catchStep(event: PopStateEvent): void {
  if (nextHearer?.()) {
    event.stopImmediatePropagation();
    return;
  }
  if (isReturning) {
    isReturning = false;
    event.stopImmediatePropagation();
    return;
  }
  const place = getPlace();
  const listener = listeners.findLast((it) => it.isInView());
  // The router itself came back to the page, which somebody else had covered.
  if (listener?.place !== undefined && listener.place !== place) {
    event.stopImmediatePropagation();
    isReturning = true;
    window.history.go(countSteps(place, listener.place) || 1);
    listener.hear();
  } else if (placeOfDouble === place) {
    event.stopImmediatePropagation();
    placeOfDouble = undefined;
    window.history.back();
  }
}

// Listeners hear in the order in which they came, so this module loads before the router starts.
if (typeof window !== 'undefined') window.addEventListener('popstate', catchStep);
