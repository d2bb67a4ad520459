import { emptyCrashSafeCopy } from './emptyCrashSafeCopy';
import type { CrashSafeCopy } from './types';

export { keyValueStoreAsDurableStore as durableStore } from './keyValueStoreAsDurableStore';
export { createLatestValueWriter } from './createLatestValueWriter';
export type { CrashSafeCopy, DurableStore } from './types';

/** Phones need no copy, because their key-value store writes to the disk immediately. */
export const createCrashSafeCopy = (_key: string): CrashSafeCopy => emptyCrashSafeCopy;
