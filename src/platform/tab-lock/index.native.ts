import type { LockBetweenBrowserTabs } from './types';

export type { LockBetweenBrowserTabs } from './types';

/** Phones have no tabs, so the app always holds the lock. */
export const createLockBetweenBrowserTabs = (_name: string): LockBetweenBrowserTabs => ({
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
