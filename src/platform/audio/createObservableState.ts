import type { ObservableState } from './types';

/**
 * Creates an observable state. `change` replaces the state object, and notifies the listeners only
 * if a value differs.
 */
export function createObservableState<State extends object>(
  initial: State,
): ObservableState<State> & { change(changes: Partial<State>): void } {
  let state = initial;
  const listeners = new Set<() => void>();
  return {
    getState: () => state,
    subscribe(listener) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    change(changes) {
      const names = Object.keys(changes) as (keyof State)[];
      if (names.every((name) => state[name] === changes[name])) return;
      state = { ...state, ...changes };
      listeners.forEach((listener) => listener());
    },
  };
}
