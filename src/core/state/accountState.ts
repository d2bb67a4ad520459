import { atom, getDefaultStore, type PrimitiveAtom } from 'jotai';
import { runAllDespiteErrors } from '../diagnostics/runAllDespiteErrors';

/** The store that contains all atoms. Use it to read and set atoms outside of components. */
export const atomStore = getDefaultStore();

const signOutHandlers: (() => void)[] = [];

/** Adds a function that resets a part of the state when the user signs out. */
export function addSignOutHandler(reset: () => void): void {
  signOutHandlers.push(reset);
}

/**
 * Creates an atom that is reset when the user signs out. Use a plain `atom` for values that belong
 * to the device.
 */
export function createAtomResetOnSignOut<T>(initialValue: T): PrimitiveAtom<T> {
  const valueAtom = atom(initialValue);
  // Wrap the value in a function. If the value itself is a function, jotai would otherwise call it
  // instead of storing it.
  addSignOutHandler(() => atomStore.set(valueAtom, () => initialValue));
  return valueAtom;
}

/**
 * Resets the state of the signed-out user by calling all functions that were passed to
 * `addSignOutHandler`. If one function throws, the others still run, because the next user must not
 * see old data.
 */
export function clearStateOfSignedOutUser(): void {
  runAllDespiteErrors(signOutHandlers, { module: 'state', operation: 'resetAccountAtoms' });
}
