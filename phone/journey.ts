import type { User } from './User';

/**
 * The default export of a `*.journey.ts` file: its tests by title. The app restarts on the same
 * simulated phone for each test, so it finds the data of earlier tests.
 */
export type Journey = Record<string, (user: User) => Promise<void>>;
