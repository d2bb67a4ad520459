import type { TabLock } from './types';

export type { TabLock } from './types';

/** Phones have no tabs, so the app always holds the lock. */
export const createTabLock = (_name: string): TabLock => ({
  acquire: () => Promise.resolve(true),
  takeOver: () => Promise.resolve(),
  isHeld: () => true,
  subscribe: () => () => undefined,
});

/** Runs the task immediately, because phones have no tabs. */
export const runInOneTabAtATime = <Result>(
  _name: string,
  _timeoutMs: number,
  task: () => Promise<Result>,
): Promise<Result> => task();
