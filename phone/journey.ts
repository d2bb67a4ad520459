import type { User } from './User';

/**
 * The default export of a `*.journey.ts` file: its tests by title. For each test, the app restarts
 * on the same simulated phone, so each test finds the data of earlier tests.
 */
export type Journey = Record<string, (user: User) => Promise<void>>;
