/** Whether the user has not asked the browser for reduced motion. */
export const likesMotion = (): boolean => !matchMedia('(prefers-reduced-motion: reduce)').matches;
