/** Long texts that are seldom needed, so the first page does without them. */
export const loadBuiltIn = () => import('./builtIn');
