import { crashCopy } from './crashCopy';
import { indexedStore } from './indexedStore';
import { keyValues } from './keyValues';
import { noCopy } from './noCopy';
import type { CrashCopy, DurableStore } from './types';

export { latestWriter } from './latestWriter';
export type { CrashCopy, DurableStore } from './types';

const hasDatabase = typeof indexedDB !== 'undefined';

/** Some private windows come without the browser's database. */
export const durableStore: DurableStore = hasDatabase ? indexedStore : keyValues;

export const keepThroughCrashes = (key: string): CrashCopy =>
  hasDatabase ? crashCopy(indexedStore, key) : noCopy;
