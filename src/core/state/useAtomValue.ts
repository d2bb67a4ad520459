import type { Atom, SetStateAction, WritableAtom } from 'jotai';
import { useCallback, useSyncExternalStore } from 'react';
import { store } from './accountState';

/**
 * The value of an atom. The library's own hook draws whatever reads one a second time as soon as it
 * stands, in case the value has changed meanwhile: all rows of a chat, each time it is opened. React
 * itself looks whether it has.
 */
export function useAtomValue<Value>(atom: Atom<Value>): Value {
  const subscribe = useCallback((onChange: () => void) => store.sub(atom, onChange), [atom]);
  const read = () => store.get(atom);
  return useSyncExternalStore(subscribe, read, read);
}

type Settable<Value> = WritableAtom<Value, [SetStateAction<Value>], void>;

/** The value of an atom, and how to set it. */
export function useAtom<Value>(
  atom: Settable<Value>,
): [Value, (value: SetStateAction<Value>) => void] {
  const set = useCallback((value: SetStateAction<Value>) => store.set(atom, value), [atom]);
  return [useAtomValue(atom), set];
}
