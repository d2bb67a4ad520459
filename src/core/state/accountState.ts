import { atom, getDefaultStore, type PrimitiveAtom } from 'jotai';

/** The store of all atoms, for components and plain functions alike. */
export const store = getDefaultStore();

const resets: (() => void)[] = [];

/** Adds a function that resets a part of the state when the user signs out. */
export function addAccountReset(reset: () => void): void {
  resets.push(reset);
}

/**
 * Creates an atom that is reset when the user signs out. Use a plain `atom` for values that belong
 * to the device.
 */
export function accountAtom<T>(initialValue: T): PrimitiveAtom<T> {
  const valueAtom = atom(initialValue);
  // As a plain argument, a value that is a function would be called as an updater.
  addAccountReset(() => store.set(valueAtom, () => initialValue));
  return valueAtom;
}

export const resetAccountAtoms = (): void => resets.forEach((reset) => reset());
