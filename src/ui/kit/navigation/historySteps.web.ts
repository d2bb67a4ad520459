/**
 * Handles a step that the browser has made in its history. Returns whether to hide the step from the
 * router.
 */
type HistoryStepHandler = () => boolean;

/**
 * Handlers for the next steps back or forward in the browser's history. Each handler is called for
 * one step, in the order of this set.
 */
const nextStepHandlers = new Set<HistoryStepHandler>();

let defaultHandler: HistoryStepHandler = () => false;

/**
 * Calls `handler` for the next step in the browser's history. Several handlers get one step each,
 * in the order in which they were added. Returns a function that removes the handler.
 */
export function interceptNextHistoryStep(handler: HistoryStepHandler): () => void {
  nextStepHandlers.add(handler);
  return () => {
    nextStepHandlers.delete(handler);
  };
}

/**
 * Sets the default handler for steps back or forward in the browser's history. A handler of
 * `interceptNextHistoryStep` runs first. If it returns true, the default handler is not called.
 */
export function setDefaultHistoryStepHandler(handler: HistoryStepHandler): void {
  defaultHandler = handler;
}

function runNextStepHandler(): boolean {
  const [handler] = nextStepHandlers;
  if (!handler) return false;
  nextStepHandlers.delete(handler);
  return handler();
}

// Load this file before the router starts, because Chrome calls the listeners of `popstate` in the
// order in which they were added, even with the option `capture`.
window.addEventListener('popstate', (event) => {
  const isHidden = runNextStepHandler() || defaultHandler();
  if (isHidden) event.stopImmediatePropagation();
});
