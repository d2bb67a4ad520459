import { disabledCrashBackupStorage } from './disabledCrashBackupStorage';
import type { CrashBackupStorage } from './types';

export { keyValueStoreAsDurableStore as durableStore } from './keyValueStoreAsDurableStore';
export { createLatestValueWriter } from './createLatestValueWriter';
export type { CrashBackupStorage, DurableStore } from './types';

/** Phones need no copy, because their key-value store writes to the disk immediately. */
export const createCrashBackupStorageIfNeeded = (_key: string): CrashBackupStorage =>
  disabledCrashBackupStorage;
