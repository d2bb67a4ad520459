/** Decibels below full scale at which a room is quiet. */
const QUIET = -60;

/** The loudness of a sound in decibels, as a number from 0 to 1. */
export const toLevel = (decibels: number): number => Math.min(1, Math.max(0, 1 - decibels / QUIET));
