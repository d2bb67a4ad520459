/** Whether animations are allowed. False if the user has asked the browser for reduced motion. */
export const isMotionAllowed = (): boolean =>
  !matchMedia('(prefers-reduced-motion: reduce)').matches;
