/** The loudness of a quiet room, in decibels relative to the maximum. */
const QUIET_ROOM_DECIBELS = -60;

/** Converts a loudness in decibels (0 is the maximum) to a number from 0 to 1. */
export const convertDecibelsToVolumeFraction = (decibels: number): number =>
  Math.min(1, Math.max(0, 1 - decibels / QUIET_ROOM_DECIBELS));
