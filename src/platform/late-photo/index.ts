import type { LatePhoto } from './types';

/** Always resolves to null, because only Android can end the app while the album is open. */
export const takeLatePhoto = async (): Promise<LatePhoto | null> => null;

export { pickOnce } from './pickOnce';
export type * from './types';
