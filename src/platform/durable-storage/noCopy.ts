import type { CrashCopy } from './types';

/** Where the key-value store is the safest place that there is. */
export const noCopy: CrashCopy = {
  readNewer: async () => undefined,
  write: async () => undefined,
};
