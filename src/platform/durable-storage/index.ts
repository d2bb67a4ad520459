import { crashCopy } from './crashCopy';
import { indexedStore } from './indexedStore';
import { keyValues } from './keyValues';
import { noCopy } from './noCopy';
import type { CrashCopy, DurableStore } from './types';

export { latestWriter } from './latestWriter';
export type { CrashCopy, DurableStore } from './types';

const hasDatabase = typeof indexedDB !== 'undefined';

/** Some browsers have no IndexedDB in private windows. */
export const durableStore: DurableStore = hasDatabase ? indexedStore : keyValues;

/** Creates a copy of a value in the key-value store. The copy survives a crash of the browser. */
export const keepThroughCrashes = (key: string): CrashCopy =>
  hasDatabase ? crashCopy(indexedStore, key) : noCopy;
