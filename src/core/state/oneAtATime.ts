import type { Atom } from 'jotai';
import { getSessionSignal } from '../events/signals';
import { accountAtom, store } from './accountState';

export interface OneAtATime {
  /** For the button, also of a screen that was left and opened again meanwhile. */
  isRunningAtom: Atom<boolean>;
  /** Gives nothing, and does nothing, while earlier work runs. */
  run: <Result>(work: () => Promise<Result>) => Promise<Result | undefined>;
}

/** For what must not happen twice: it outlives the screen that began it. */
export function oneAtATime(): OneAtATime {
  const isRunningAtom = accountAtom(false);
  return {
    isRunningAtom,
    async run(work) {
      if (store.get(isRunningAtom)) return undefined;
      const signal = getSessionSignal();
      store.set(isRunningAtom, true);
      try {
        return await work();
      } finally {
        // The next user's own work may run by then.
        if (!signal.aborted) store.set(isRunningAtom, false);
      }
    },
  };
}
