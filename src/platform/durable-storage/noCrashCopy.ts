import type { CrashCopy } from './types';

/**
 * A crash copy that stores nothing. Use it where the key-value store itself survives crashes, or
 * where no other storage is available.
 */
export const noCrashCopy: CrashCopy = {
  readNewer: async () => undefined,
  write: async () => undefined,
};
