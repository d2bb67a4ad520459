import { useState } from 'react';

/**
 * Returns the result of `create`, which is called again only if `key` changes. Unlike `useMemo`,
 * React never discards the result, so use this hook for objects that hold state. Unlike a React
 * `key`, a new key does not remount the component.
 *
 * `create` runs during the render and may run more than once, so it must not have side effects.
 */
export function useKeyedState<Value>(key: unknown, create: () => Value): Value {
  const [current, setCurrent] = useState(() => ({ key, value: create() }));
  if (Object.is(current.key, key)) return current.value;
  // React allows setting the state during a render. It then renders the component again
  // immediately.
  const next = { key, value: create() };
  setCurrent(next);
  return next.value;
}
