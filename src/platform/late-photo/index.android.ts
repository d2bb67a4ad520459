import { requireOptionalNativeModule } from 'expo';
import type { RecoveredPhoto } from './types';

const nativeLatePhoto = requireOptionalNativeModule<{ take(): Promise<RecoveredPhoto | null> }>(
  'OmbrinLatePhoto',
);

/**
 * Resolves to the photo that the user picked just before the app was restarted, or to null if there
 * is none. Android can end the app while the album is open. Returns each photo only once.
 */
export async function recoverPickedPhoto(): Promise<RecoveredPhoto | null> {
  const photo = await nativeLatePhoto?.take();
  return photo ?? null;
}

export { pickPhotoUnlessBusy } from './pickPhotoUnlessBusy';
export type * from './types';
