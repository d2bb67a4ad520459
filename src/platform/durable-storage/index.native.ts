import { noCopy } from './noCopy';
import type { CrashCopy } from './types';

export { keyValues as durableStore } from './keyValues';
export { latestWriter } from './latestWriter';
export type { CrashCopy, DurableStore } from './types';

/** Phones need no copy, because their key-value store writes to the disk immediately. */
export const keepThroughCrashes = (_key: string): CrashCopy => noCopy;
