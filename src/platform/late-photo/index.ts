import type { LatePhoto } from './types';

/** Only Android may end the app while the user is in the album. */
export const takeLatePhoto = async (): Promise<LatePhoto | null> => null;

export { pickOnce } from './pickOnce';
export type * from './types';
