import type { User } from './User';

/**
 * What a journey's file exports: each entry is a start of the app, and finds on the phone what the
 * entries before it have left there.
 */
export type Journey = Record<string, (user: User) => Promise<void>>;
