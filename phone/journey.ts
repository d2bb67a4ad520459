import type { User } from './User';

/**
 * The default export of a `*.journey.ts` file. Each entry is a new start of the app on the same
 * phone, so the app finds the data of earlier entries.
 */
export type Journey = Record<string, (user: User) => Promise<void>>;
