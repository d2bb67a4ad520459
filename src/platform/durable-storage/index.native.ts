import { noCrashCopy } from './noCrashCopy';
import type { CrashCopy } from './types';

export { keyValueDurableStore as durableStore } from './keyValueDurableStore';
export { createLatestWriter } from './createLatestWriter';
export type { CrashCopy, DurableStore } from './types';

/** Phones need no copy, because their key-value store writes to the disk immediately. */
export const createCrashCopyOf = (_key: string): CrashCopy => noCrashCopy;
