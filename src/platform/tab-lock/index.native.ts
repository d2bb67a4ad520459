import type { TabLock } from './types';

export type { TabLock } from './types';

/** There is only one of the app on a phone, and it always holds the lock. */
export const createTabLock = (_name: string): TabLock => ({
  acquire: () => Promise.resolve(true),
  takeOver: () => Promise.resolve(),
  isHeld: () => true,
  subscribe: () => () => undefined,
});
