/** Whether the user has not asked the browser for reduced motion. */
export const isMotionAllowed = (): boolean =>
  !matchMedia('(prefers-reduced-motion: reduce)').matches;
