import { loadPiece } from '@/platform/pieces';

/** Long texts that are seldom needed, so the first page does without them. */
export const loadBuiltIn = () => loadPiece(() => import('./builtIn'));
