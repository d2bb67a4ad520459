/**
 * Reads the reduced-motion setting afresh on each call, never caching it.
 */
export const isMotionAllowed = (): boolean =>
  !matchMedia('(prefers-reduced-motion: reduce)').matches;
