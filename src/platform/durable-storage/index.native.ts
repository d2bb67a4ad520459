import { disabledCrashSafeBackupStorage } from './disabledCrashSafeBackupStorage';
import type { CrashSafeBackupStorage } from './types';

export { keyValueStoreAsDurableStore as durableStore } from './keyValueStoreAsDurableStore';
export { createLatestValueWriter } from './createLatestValueWriter';
export type { CrashSafeBackupStorage, DurableStore } from './types';

/** Phones need no backup copies, because their key-value store writes to the disk immediately. */
export const createCrashSafeBackupStorage = (_key: string): CrashSafeBackupStorage =>
  disabledCrashSafeBackupStorage;
