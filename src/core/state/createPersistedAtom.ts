import { atom, type Setter, type WritableAtom } from 'jotai';
import { addSignOutHandler, atomStore } from './accountState';
import { KEYS_KEPT_AT_LOGOUT } from './storageKeys';
import { SyncStorage } from './syncStorage';
import { scheduleStorageWrite, writeToStorageNow } from './pendingWrites';

/**
 * Set an atom to this symbol to remove its stored value and restore the default. The state library
 * has a similar symbol, but importing it would add all of the library's utilities to the first load
 * in browsers.
 */
export const RESET: unique symbol = Symbol('reset');

export type AtomUpdate<T> = T | ((current: T) => T);

/** An atom whose value is stored as JSON text under a key. */
export type PersistedAtom<T> = WritableAtom<T, [AtomUpdate<T> | typeof RESET], void>;

/**
 * Whether a stored value has the same type as the fallback value. If the fallback is null, the
 * expected type is unknown, so every value is valid.
 */
const hasSameType = (fallback: unknown, value: unknown): boolean =>
  fallback === null ||
  (value !== null &&
    typeof value === typeof fallback &&
    Array.isArray(value) === Array.isArray(fallback));

/**
 * Returns the stored value of a key. Returns the fallback if the value is missing, corrupt or of
 * another type, because a wrong value could crash the app at every start.
 */
export function readStoredJson<T>(key: string, fallback: T): T {
  const text = SyncStorage.getItem(key);
  if (text === null) return fallback;
  try {
    const stored: unknown = JSON.parse(text);
    return hasSameType(fallback, stored) ? (stored as T) : fallback;
  } catch {
    return fallback;
  }
}

const getUpdatedValue = <T>(update: AtomUpdate<T>, current: T): T =>
  typeof update === 'function' ? (update as (current: T) => T)(current) : update;

/**
 * For each storage key, the function that `reloadPersistedAtom` calls to read the stored value
 * again.
 */
const atomReloaders = new Map<string, () => void>();

/**
 * Sets an atom to its stored value again. Call this after changing the stored value directly,
 * bypassing the atom. Otherwise, the next change of the atom would overwrite the stored value.
 */
export const reloadPersistedAtom = (key: string): void => atomReloaders.get(key)?.();

interface PersistedAtomOptions<T> {
  /**
   * Whether a change may be stored some seconds later instead of immediately. Return true only for
   * unimportant changes, because a crash in the meantime loses the change.
   */
  canDelayWrite?: (before: T, after: T) => boolean;
}

/**
 * Creates an atom whose value is stored under a key. A sign-out resets the atom, unless
 * `KEYS_KEPT_AT_LOGOUT` contains the key.
 */
export function createPersistedAtom<T>(
  key: string,
  defaultValue: T,
  { canDelayWrite = () => false }: PersistedAtomOptions<T> = {},
): PersistedAtom<T> {
  // Read the stored value immediately. Otherwise, the first update of the atom could start from the
  // default value and overwrite the stored value.
  const valueAtom = atom(readStoredJson(key, defaultValue));
  // Pass a function that returns the value. If the value itself were a function, jotai would call
  // it instead of storing it.
  const setValue = (set: Setter, value: T) => set(valueAtom, () => value);
  const storedAtom: PersistedAtom<T> = atom(
    (get) => get(valueAtom),
    (get, set, update: AtomUpdate<T> | typeof RESET) => {
      if (update === RESET) {
        // Reset the atom first: if the storage fails at a sign-out, the next user must not see the
        // old value.
        setValue(set, defaultValue);
        // This also cancels a delayed write, which would store the old value again.
        SyncStorage.removeItem(key);
        return;
      }
      const current = get(valueAtom);
      const next = getUpdatedValue(update, current);
      if (canDelayWrite(current, next)) scheduleStorageWrite(key, next);
      else writeToStorageNow(key, next);
      setValue(set, next);
    },
  );

  atomReloaders.set(key, () => setValue(atomStore.set, readStoredJson(key, defaultValue)));
  if (!KEYS_KEPT_AT_LOGOUT.includes(key)) addSignOutHandler(() => atomStore.set(storedAtom, RESET));
  return storedAtom;
}
