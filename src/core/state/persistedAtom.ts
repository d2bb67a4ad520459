import { atom, type WritableAtom } from 'jotai';
import { endWithAccount, store } from './accountState';
import { KEYS_KEPT_AT_LOGOUT } from './storageKeys';
import { SyncStorage } from './syncStorage';
import { writeNow, writeSoon } from './waitingWrites';

/**
 * Written in place of a value, it restores the default. The library has one too, which would bring
 * all its helpers into the first load.
 */
export const RESET: unique symbol = Symbol('reset');

export type Update<T> = T | ((current: T) => T);

/** An atom that keeps its value as JSON text under one key. */
export type PersistedAtom<T> = WritableAtom<T, [Update<T> | typeof RESET], void>;

/** A list is no record, and where null is the default anything may be stored. */
const isOfKind = (value: unknown, example: unknown): boolean =>
  example === null ||
  (value !== null &&
    typeof value === typeof example &&
    Array.isArray(value) === Array.isArray(example));

/**
 * The decoded value under a key, or the fallback when nothing usable is stored: what a screen cannot
 * draw would keep its user out at every start.
 */
export function readStoredJson<T>(key: string, fallback: T): T {
  const text = SyncStorage.getItem(key);
  if (text === null) return fallback;
  try {
    const stored: unknown = JSON.parse(text);
    return isOfKind(stored, fallback) ? (stored as T) : fallback;
  } catch {
    return fallback;
  }
}

const readers = new Map<string, () => void>();

/** For whoever changed the text under a key. The atom's next change would otherwise undo that. */
export const readStoredAgain = (key: string): void => readers.get(key)?.();

/**
 * The value is read when the atom is made, so that an update before the first screen observes
 * it cannot overwrite what is stored. A sign-out resets it, unless its key belongs to the device.
 * A change that `mayWait` is written a moment later, and a crash before that takes it back.
 */
export function persistedAtom<T>(
  key: string,
  defaultValue: T,
  mayWait: (before: T, after: T) => boolean = () => false,
): PersistedAtom<T> {
  const valueAtom = atom(readStoredJson(key, defaultValue));
  const persisted: PersistedAtom<T> = atom(
    (get) => get(valueAtom),
    (get, set, update: Update<T> | typeof RESET) => {
      if (update === RESET) {
        SyncStorage.removeItem(key);
        set(valueAtom, () => defaultValue);
        return;
      }
      const current = get(valueAtom);
      const next = typeof update === 'function' ? (update as (current: T) => T)(current) : update;
      (mayWait(current, next) ? writeSoon : writeNow)(key, next);
      set(valueAtom, () => next);
    },
  );
  readers.set(key, () => store.set(valueAtom, () => readStoredJson(key, defaultValue)));
  if (!KEYS_KEPT_AT_LOGOUT.includes(key)) endWithAccount(() => store.set(persisted, RESET));
  return persisted;
}
