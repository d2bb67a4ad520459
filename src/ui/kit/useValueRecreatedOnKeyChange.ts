import { useState } from 'react';

/**
 * Returns the object that `create` builds, and builds a new object when `key` changes. Use this
 * hook for objects that hold state, because `useMemo` may discard its result at any time.
 *
 * `create` runs during the render and may run more than once, so it must not have side effects.
 */
export function useValueRecreatedOnKeyChange<Value>(key: unknown, create: () => Value): Value {
  const [current, setCurrent] = useState(() => ({ key, value: create() }));
  if (Object.is(current.key, key)) return current.value;
  // The key has changed, so store a new object. React allows changing the state during a render.
  const next = { key, value: create() };
  setCurrent(next);
  return next.value;
}
