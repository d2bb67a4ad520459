import { loadPiece } from '@/platform/pieces';

/** Loads the built-in values. They are long and rarely needed, so browsers load them separately. */
export const loadBuiltInConfig = () => loadPiece(() => import('./builtIn'));
