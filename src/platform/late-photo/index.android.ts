import { requireOptionalNativeModule } from 'expo';
import type { PhotoPickedBeforeRestart } from './types';

const nativePhotoRecoveryModule = requireOptionalNativeModule<{
  take(): Promise<PhotoPickedBeforeRestart | null>;
}>('OmbrinLatePhoto');

/**
 * Resolves to the photo that the user picked just before the app was restarted, or to null if there
 * is none. Android can end the app while the album is open. Returns each photo only once.
 */
export async function getPhotoPickedBeforeRestart(): Promise<PhotoPickedBeforeRestart | null> {
  const photo = await nativePhotoRecoveryModule?.take();
  return photo ?? null;
}

export { pickPhotoUnlessBusy } from './pickPhotoUnlessBusy';
export type * from './types';
