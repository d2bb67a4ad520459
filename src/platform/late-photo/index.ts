import type { RecoveredPhoto } from './types';

/** Always resolves to null, because only Android can end the app while the album is open. */
export const recoverPickedPhoto = async (): Promise<RecoveredPhoto | null> => null;

export { pickPhotoUnlessBusy } from './pickPhotoUnlessBusy';
export type * from './types';
