import type { CrashSafeCopy } from './types';

/**
 * Stores nothing. Used if the key-value store itself survives crashes, as on phones, or if the
 * browser has no other storage.
 */
export const emptyCrashSafeCopy: CrashSafeCopy = {
  readNewer: async () => undefined,
  write: async () => undefined,
};
