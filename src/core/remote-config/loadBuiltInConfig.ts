import { importCodeChunkWithRetry } from '@/platform/lazy-import';

/**
 * Loads the built-in values of the configuration. Browsers load these values separately, because
 * they are long and rarely needed.
 */
export const loadBuiltInConfig = () => importCodeChunkWithRetry(() => import('./builtIn'));
