import { useLayoutEffect, useMemo, useRef } from 'react';

type Handlers = Partial<Record<string, (...args: never[]) => unknown>>;

/**
 * The same functions for as long as the component lives, each of which calls the newest of its
 * name. Rows that are given them are not drawn again for a handler that was made anew.
 */
export function useSteadyHandlers<Given extends object>(given: Given): Given {
  const newest = useRef<Given>(given);
  useLayoutEffect(() => {
    newest.current = given;
  });
  const names = Object.entries(given)
    .filter(([, handler]) => handler)
    .map(([name]) => name)
    .join();
  return useMemo(() => {
    const call =
      (name: string) =>
      (...args: never[]) =>
        (newest.current as Handlers)[name]?.(...args);
    const all = names ? names.split(',') : [];
    return Object.fromEntries(all.map((name) => [name, call(name)])) as Given;
  }, [names]);
}
