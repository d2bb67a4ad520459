import type { CrashCopy } from './types';

/** Stores nothing. For devices where the key-value store itself survives crashes, or has no backup. */
export const noCopy: CrashCopy = {
  readNewer: async () => undefined,
  write: async () => undefined,
};
