import type { Atom } from 'jotai';
import { getSessionSignal } from '../events/signals';
import { atomStore, createAtomResetOnSignOut } from './accountState';

export interface TaskLock {
  /**
   * Whether the task is running. All screens share this state, even a screen that is opened while
   * the task runs.
   */
  isRunningAtom: Atom<boolean>;
  /** Runs the task. While an earlier run is in progress, does nothing and resolves to undefined. */
  run: <Result>(task: () => Promise<Result>) => Promise<Result | undefined>;
}

/**
 * Creates a guard for a task that must not run twice at once, such as a payment. Create it outside
 * of components, because the task can outlive the screen that started it.
 */
export function createTaskLock(): TaskLock {
  const isRunningAtom = createAtomResetOnSignOut(false);
  return {
    isRunningAtom,
    async run(task) {
      if (atomStore.get(isRunningAtom)) return undefined;
      const signal = getSessionSignal();
      atomStore.set(isRunningAtom, true);
      try {
        return await task();
      } finally {
        // After a sign-out, do not change the atom: it was already reset, and the next user may
        // have started a task.
        if (!signal.aborted) atomStore.set(isRunningAtom, false);
      }
    },
  };
}
