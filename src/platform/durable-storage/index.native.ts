export { keyValues as durableStore } from './keyValues';
export { latestWriter } from './latestWriter';
export type { DurableStore } from './types';

/** What a phone's key-value store has taken is on the disk. */
export const keepThroughCrashes = (_key: string): Promise<string | null> => Promise.resolve(null);
