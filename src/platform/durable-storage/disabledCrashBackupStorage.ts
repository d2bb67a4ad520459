import type { CrashBackupStorage } from './types';

/**
 * Stores nothing. Used if the key-value store itself survives crashes, as on phones, or if the
 * browser has no other storage.
 */
export const disabledCrashBackupStorage: CrashBackupStorage = {
  readNewerCopy: async () => undefined,
  writeCopy: async () => undefined,
};
