import { useState } from 'react';

/**
 * Like `useMemo`, but always keeps the object until `key` changes, so the object can hold state.
 * `create` may run more than once, so it must not have side effects.
 */
export function useValueRecreatedOnKeyChange<Value>(key: unknown, create: () => Value): Value {
  const [current, setCurrent] = useState(() => ({ key, value: create() }));
  if (Object.is(current.key, key)) return current.value;
  // The key has changed, so store a new object. React allows changing the state during a render.
  const next = { key, value: create() };
  setCurrent(next);
  return next.value;
}
