import type { SimulatedUser } from './SimulatedUser';

/**
 * The default export of a `*.journey.ts` file, which maps the titles of tests to functions. For
 * each test, the app restarts on the same simulated phone, so each test finds the data of earlier
 * tests.
 */
export type JourneyTestsByTitle = Record<string, (user: SimulatedUser) => Promise<void>>;
