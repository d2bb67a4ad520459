import { requireOptionalNativeModule } from 'expo';
import type { RecoveredPhoto } from './types';

const nativeLatePhoto = requireOptionalNativeModule<{ take(): Promise<RecoveredPhoto | null> }>(
  'OmbrinLatePhoto',
);

/**
 * Android may end the app while the album is open. Resolves to the photo that the user has picked
 * in the meantime, or to null if there is none. Resolves to each photo only once.
 */
export async function takePhotoPickedBeforeRestart(): Promise<RecoveredPhoto | null> {
  const photo = await nativeLatePhoto?.take();
  return photo ?? null;
}

export { pickUnlessPhotoPending } from './pickUnlessPhotoPending';
export type * from './types';
