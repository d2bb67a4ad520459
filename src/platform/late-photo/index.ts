import type { PhotoPickedBeforeRestart } from './types';

/** Always resolves to null, because only Android can end the app while the album is open. */
export const getPhotoPickedBeforeRestart = async (): Promise<PhotoPickedBeforeRestart | null> =>
  null;

export { pickPhotoUnlessBusy } from './pickPhotoUnlessBusy';
export type * from './types';
