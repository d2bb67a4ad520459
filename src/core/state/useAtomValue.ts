import type { Atom, SetStateAction, WritableAtom } from 'jotai';
import { useCallback, useSyncExternalStore } from 'react';
import { atomStore } from './accountState';

/**
 * Returns the value of an atom, and re-renders the component when the value changes. Faster than
 * the library's hook, which renders each component twice when it mounts.
 */
export function useAtomValue<Value>(atom: Atom<Value>): Value {
  const subscribe = useCallback((onChange: () => void) => atomStore.sub(atom, onChange), [atom]);
  const getValue = () => atomStore.get(atom);
  return useSyncExternalStore(subscribe, getValue, getValue);
}

type SettableAtom<Value> = WritableAtom<Value, [SetStateAction<Value>], void>;

export function useAtom<Value>(
  atom: SettableAtom<Value>,
): [Value, (value: SetStateAction<Value>) => void] {
  const setValue = useCallback(
    (value: SetStateAction<Value>) => atomStore.set(atom, value),
    [atom],
  );
  return [useAtomValue(atom), setValue];
}
