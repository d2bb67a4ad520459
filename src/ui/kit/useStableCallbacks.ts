import { useLayoutEffect, useMemo, useRef } from 'react';

type Callbacks = Partial<Record<string, (...args: never[]) => unknown>>;

/**
 * Returns functions that call the latest version of the given callbacks. The returned functions
 * never change, so they do not re-render memoized children.
 */
export function useStableCallbacks<Given extends object>(callbacks: Given): Given {
  const latestCallbacks = useRef<Given>(callbacks);
  useLayoutEffect(() => {
    latestCallbacks.current = callbacks;
  });
  // The names of all defined callbacks, joined into one string. `useMemo` compares strings by
  // value, so it creates new functions only when a callback is added or removed.
  const joinedNames = Object.entries(callbacks)
    .filter(([, callback]) => callback)
    .map(([name]) => name)
    .join();
  return useMemo(() => {
    const names = joinedNames ? joinedNames.split(',') : [];
    const createStableCallback = (name: string) => {
      return (...args: never[]) => (latestCallbacks.current as Callbacks)[name]?.(...args);
    };
    return Object.fromEntries(names.map((name) => [name, createStableCallback(name)])) as Given;
  }, [joinedNames]);
}
