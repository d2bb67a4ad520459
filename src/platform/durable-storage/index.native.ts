import { noCopy } from './noCopy';
import type { CrashCopy } from './types';

export { keyValues as durableStore } from './keyValues';
export { latestWriter } from './latestWriter';
export type { CrashCopy, DurableStore } from './types';

/** What a phone's key-value store has taken is on the disk. */
export const keepThroughCrashes = (_key: string): CrashCopy => noCopy;
