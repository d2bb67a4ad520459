import { atom, getDefaultStore, type PrimitiveAtom } from 'jotai';

/** The one store that screens and plain functions share. */
export const store = getDefaultStore();

const resets: (() => void)[] = [];

/** Each atom of the account says here how it is emptied. */
export function endWithAccount(reset: () => void): void {
  resets.push(reset);
}

/** A value in memory that the next account must not find. What belongs to the device is `atom`. */
export function accountAtom<T>(start: T): PrimitiveAtom<T> {
  const valueAtom = atom(start);
  endWithAccount(() => store.set(valueAtom, () => start));
  return valueAtom;
}

/** Empties every atom that belongs to the account. */
export const resetAccountAtoms = (): void => resets.forEach((reset) => reset());
