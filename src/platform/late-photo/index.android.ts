import { requireOptionalNativeModule } from 'expo';
import type { PhotoPickedBeforeAppRestart } from './types';

const photoPickedBeforeAppRestartModule = requireOptionalNativeModule<{
  take(): Promise<PhotoPickedBeforeAppRestart | null>;
}>('OmbrinLatePhoto');

/**
 * Resolves to the photo that the user picked just before the app was restarted, or to null if there
 * is none. Android can end the app while the album is open. Returns each photo only once.
 */
export async function getPhotoPickedBeforeAppRestart(): Promise<PhotoPickedBeforeAppRestart | null> {
  const photo = await photoPickedBeforeAppRestartModule?.take();
  return photo ?? null;
}

export { pickPhotoUnlessPreviousIsLoading } from './pickPhotoUnlessPreviousIsLoading';
export type * from './types';
