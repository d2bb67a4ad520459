import type { CrashSafeBackupStorage } from './types';

/**
 * Stores nothing. Used if the key-value store itself survives crashes, as on phones, or if the
 * browser has no other storage.
 */
export const disabledCrashSafeBackupStorage: CrashSafeBackupStorage = {
  readNewerCopy: async () => undefined,
  writeCopy: async () => undefined,
};
