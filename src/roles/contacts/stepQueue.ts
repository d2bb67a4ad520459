import { logger } from '@/core/diagnostics';
import { createChildAbortController, getSessionSignal } from '@/core/events';

/** A function that the queue runs. Must not change anything after the signal has been aborted. */
type Step = (signal: AbortSignal) => Promise<void>;

interface QueueRun {
  /** The steps that have not begun yet. */
  steps: Step[];
  /** Aborted when all steps have ended, or when `reset` or a sign-out cancels them. */
  controller: AbortController;
}

async function runSteps({ steps, controller }: QueueRun): Promise<void> {
  const { signal } = controller;
  for (let step = steps.shift(); step && !signal.aborted; step = steps.shift()) {
    try {
      await step(signal);
    } catch (error) {
      if (!signal.aborted) logger.error('A step of the sync has failed:', error);
    }
  }
  controller.abort();
}

/**
 * Runs steps one after another, and continues after a failed step. `reset` and signing out cancel
 * all steps. New steps then start immediately, even if a cancelled step is still running.
 */
export function createStepQueue() {
  let latestRun: QueueRun | undefined;
  const getCurrentRun = () => (latestRun?.controller.signal.aborted ? undefined : latestRun);

  return {
    isRunning: (): boolean => getCurrentRun() !== undefined,
    add(steps: readonly Step[]): void {
      const currentRun = getCurrentRun();
      if (currentRun) {
        currentRun.steps.push(...steps);
        return;
      }
      const controller = createChildAbortController(getSessionSignal());
      latestRun = { steps: [...steps], controller };
      void runSteps(latestRun);
    },
    reset: (): void => latestRun?.controller.abort(),
  };
}
