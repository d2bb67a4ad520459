/** Whether the user of a browser has not asked for pages that stand still. */
export const likesMotion = (): boolean => !matchMedia('(prefers-reduced-motion: reduce)').matches;
