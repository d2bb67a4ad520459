import { createChildAbortController, getSessionSignal } from '@/core/events';

/**
 * A function that the queue runs. Must not reject. Must not change anything after the signal has
 * been aborted.
 */
type QueuedStep = (signal: AbortSignal) => Promise<void>;

/**
 * Runs asynchronous steps one after another. `reset` and a sign-out abort the running step, and
 * remove all other steps from the queue.
 */
export function createStepQueue() {
  let controller = createChildAbortController(getSessionSignal());
  /** Settles when all added steps have ended. Undefined if no step is running. */
  let end: Promise<void> | undefined;

  async function runSteps(
    steps: readonly QueuedStep[],
    signal: AbortSignal,
    previousEnd: Promise<void> | undefined,
  ): Promise<void> {
    await previousEnd;
    for (const step of steps) {
      if (signal.aborted) return;
      await step(signal);
    }
  }

  return {
    isRunning: (): boolean => end !== undefined,
    add(steps: readonly QueuedStep[]): void {
      // If a reset or a sign-out has aborted the controller, create a new controller for the new
      // steps.
      if (controller.signal.aborted) controller = createChildAbortController(getSessionSignal());
      const newEnd = runSteps(steps, controller.signal, end).finally(() => {
        if (end === newEnd) end = undefined;
      });
      end = newEnd;
    },
    reset(): void {
      controller.abort();
      end = undefined;
    },
  };
}
