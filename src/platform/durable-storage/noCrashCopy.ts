import type { CrashCopy } from './types';

/** Stores nothing. For devices where the key-value store itself survives crashes, or has no backup. */
export const noCrashCopy: CrashCopy = {
  readNewer: async () => undefined,
  write: async () => undefined,
};
