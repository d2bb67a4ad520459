import { atom, getDefaultStore, type WritableAtom } from 'jotai';
import { RESET } from 'jotai/utils';
import { SyncStorage } from './syncStorage';

export type Update<T> = T | ((current: T) => T);

/** An atom that keeps its value as JSON text under one key. `RESET` restores the default. */
export type PersistedAtom<T> = WritableAtom<T, [Update<T> | typeof RESET], void>;

/** The one store that screens and plain functions share. */
export const store = getDefaultStore();

/** The decoded value under a key, or the fallback when nothing usable is stored. */
export function readStoredJson<T>(key: string, fallback: T): T {
  const text = SyncStorage.getItem(key);
  if (text === null) return fallback;
  try {
    return JSON.parse(text) as T;
  } catch {
    return fallback;
  }
}

/**
 * The value is read when the atom is made, so that an update before the first screen observes
 * it cannot overwrite what is stored.
 */
export function persistedAtom<T>(key: string, defaultValue: T): PersistedAtom<T> {
  const valueAtom = atom(readStoredJson(key, defaultValue));
  return atom(
    (get) => get(valueAtom),
    (get, set, update: Update<T> | typeof RESET) => {
      if (update === RESET) {
        SyncStorage.removeItem(key);
        set(valueAtom, () => defaultValue);
        return;
      }
      const next =
        typeof update === 'function' ? (update as (current: T) => T)(get(valueAtom)) : update;
      SyncStorage.setItem(key, JSON.stringify(next));
      set(valueAtom, () => next);
    },
  );
}
