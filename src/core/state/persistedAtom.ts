import { atom, type Setter, type WritableAtom } from 'jotai';
import { addSignOutReset, store } from './accountState';
import { KEYS_KEPT_AT_LOGOUT } from './storageKeys';
import { SyncStorage } from './syncStorage';
import { scheduleWrite, writeToStorageNow } from './pendingWrites';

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
 * Whether a stored value has the type of the fallback. With null as fallback, any type is valid.
 */
const hasSameType = (fallback: unknown, value: unknown): boolean =>
  fallback === null ||
  (value !== null &&
    typeof value === typeof fallback &&
    Array.isArray(value) === Array.isArray(fallback));

/**
 * Returns the parsed value of a key. Returns the fallback if nothing is stored, or if the stored
 * value is corrupt or has another type than the fallback. Using such a value could crash the app at
 * every start. It stays in the storage until the next change replaces it.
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

/** Returns the new value of an atom. `update` is this value, or a function that returns it. */
const getUpdatedValue = <T>(update: AtomUpdate<T>, current: T): T =>
  typeof update === 'function' ? (update as (current: T) => T)(current) : update;

/** For each key, a function that reads the stored value into its atom again. */
const atomReloaders = new Map<string, () => void>();

/**
 * Reads a stored value into its atom again. Call this after changing the stored text without the
 * atom. Otherwise, the next change of the atom would overwrite that text.
 */
export const reloadPersistedAtom = (key: string): void => atomReloaders.get(key)?.();

interface PersistedAtomOptions<T> {
  /**
   * Whether a change may be stored some seconds later, so that a crash can revert it. By default,
   * each change is stored immediately.
   */
  canDelayWrite?: (before: T, after: T) => boolean;
}

/**
 * Creates an atom whose value is stored under a key. Signing out resets it, unless
 * `KEYS_KEPT_AT_LOGOUT` has its key.
 */
export function persistedAtom<T>(
  key: string,
  defaultValue: T,
  { canDelayWrite = () => false }: PersistedAtomOptions<T> = {},
): PersistedAtom<T> {
  // Read the stored value now, not when the first component uses the atom. Otherwise, an earlier
  // update of the atom would start from the default and overwrite the stored value.
  const valueAtom = atom(readStoredJson(key, defaultValue));
  // Wrap the value in a function, because TypeScript does not accept a generic value here: jotai
  // would call the value if it were a function.
  const setValue = (set: Setter, value: T) => set(valueAtom, () => value);
  const storedAtom: PersistedAtom<T> = atom(
    (get) => get(valueAtom),
    (get, set, update: AtomUpdate<T> | typeof RESET) => {
      if (update === RESET) {
        // Reset the atom first: if the storage fails at a sign-out, the next user must not see the
        // old value.
        setValue(set, defaultValue);
        // This also discards a change that is waiting to be written.
        SyncStorage.removeItem(key);
        return;
      }
      const current = get(valueAtom);
      const next = getUpdatedValue(update, current);
      if (canDelayWrite(current, next)) scheduleWrite(key, next);
      else writeToStorageNow(key, next);
      setValue(set, next);
    },
  );

  // Register the functions that run when `reloadPersistedAtom` is called and when the user signs
  // out.
  atomReloaders.set(key, () => setValue(store.set, readStoredJson(key, defaultValue)));
  if (!KEYS_KEPT_AT_LOGOUT.includes(key)) addSignOutReset(() => store.set(storedAtom, RESET));
  return storedAtom;
}
