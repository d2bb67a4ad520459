import type { LatePhoto } from './types';

/** Only Android ends an app whose user is in the album. */
export const takeLatePhoto = async (): Promise<LatePhoto | null> => null;

export { chooseOnce } from './coming';
export type * from './types';
