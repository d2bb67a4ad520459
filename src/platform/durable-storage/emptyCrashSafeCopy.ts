import type { CrashSafeCopy } from './types';

/**
 * A crash-safe copy that stores nothing. Use it if the key-value store itself survives crashes, or
 * if no other storage is available.
 */
export const emptyCrashSafeCopy: CrashSafeCopy = {
  readNewer: async () => undefined,
  write: async () => undefined,
};
