/**
 * Handles a step that the browser has made in its history. Returns whether to hide the step from the
 * router.
 */
type HistoryStepHandler = () => boolean;

/** Each of these handlers is for one step. */
const nextStepHandlers = new Set<HistoryStepHandler>();

let handleOtherStep: HistoryStepHandler = () => false;

/**
 * Calls `handler` for the next step in the browser's history, for example after `history.back()`.
 * Several handlers are called in the order in which they were added, one for each step. Returns a
 * function that removes the handler.
 */
export function interceptNextHistoryStep(handler: HistoryStepHandler): () => void {
  nextStepHandlers.add(handler);
  return () => void nextStepHandlers.delete(handler);
}

/** Calls `handler` for all steps that `interceptNextHistoryStep` has not hidden from the router. */
export function interceptOtherHistorySteps(handler: HistoryStepHandler): void {
  handleOtherStep = handler;
}

function handleStep(): boolean {
  const [handleNextStep] = nextStepHandlers;
  if (!handleNextStep) return handleOtherStep();
  nextStepHandlers.delete(handleNextStep);
  const isHidden = handleNextStep();
  return isHidden || handleOtherStep();
}

// Load this file before the router starts, because Chrome calls the listeners of `popstate` in the
// order in which they were added, even with the option `capture`.
window.addEventListener('popstate', (event) => {
  const isHidden = handleStep();
  if (isHidden) event.stopImmediatePropagation();
});
