import { importLazily } from '@/platform/lazy-import';

/** Loads the built-in values. They are long and rarely needed, so browsers load them separately. */
export const loadBuiltInConfig = () => importLazily(() => import('./builtIn'));
