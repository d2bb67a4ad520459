import type { CrashSafeCopy } from './types';

/**
 * A crash copy that stores nothing. Use it where the key-value store itself survives crashes, or
 * where no other storage is available.
 */
export const emptyCrashSafeCopy: CrashSafeCopy = {
  readNewer: async () => undefined,
  write: async () => undefined,
};
