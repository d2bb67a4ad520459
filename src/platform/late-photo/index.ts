import type { PhotoPickedBeforeAppRestart } from './types';

/** Always resolves to null, because only Android may kill the app while the user picks a photo. */
export const getPhotoPickedBeforeAppRestart =
  async (): Promise<PhotoPickedBeforeAppRestart | null> => null;

export { pickPhotoUnlessPreviousIsLoading } from './pickPhotoUnlessPreviousIsLoading';
export type * from './types';
