/**
 * Handles a step that the browser has made in its history. Returns whether to hide the step from the
 * router.
 */
type HistoryStepHandler = () => boolean;

/** Handlers for one step each. The first handler is for the next step. */
const nextStepHandlers = new Set<HistoryStepHandler>();

let defaultHandler: HistoryStepHandler = () => false;

/**
 * Calls `handler` for the next step in the browser's history, for example after `history.back()`.
 * Several handlers are called in the order in which they were added, one for each step. Returns a
 * function that removes the handler.
 */
export function interceptNextHistoryStep(handler: HistoryStepHandler): () => void {
  nextStepHandlers.add(handler);
  return () => {
    nextStepHandlers.delete(handler);
  };
}

/**
 * Sets the handler for all steps that no handler of `interceptNextHistoryStep` has hidden from the
 * router.
 */
export function setDefaultHistoryStepHandler(handler: HistoryStepHandler): void {
  defaultHandler = handler;
}

/** Calls and removes the first handler for a single step, if there is one. */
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
