import type { PhotoPickedBeforeAppRestart } from './types';

/** Always resolves to null, because only Android can end the app while the album is open. */
export const getPhotoPickedBeforeAppRestart =
  async (): Promise<PhotoPickedBeforeAppRestart | null> => null;

export { pickPhotoUnlessPreviousIsLoading } from './pickPhotoUnlessPreviousIsLoading';
export type * from './types';
