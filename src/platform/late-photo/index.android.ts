import { requireOptionalNativeModule } from 'expo';
import type { LatePhoto } from './types';

const nativeLatePhoto = requireOptionalNativeModule<{ take(): Promise<LatePhoto | null> }>(
  'OmbrinLatePhoto',
);

/**
 * Android may end the app while the user picks a photo in the album. Resolves to the photo that was
 * picked in this way, or to null if there is none. Resolves to each photo only once.
 */
export async function takeLatePhoto(): Promise<LatePhoto | null> {
  const photo = await nativeLatePhoto?.take();
  return photo ?? null;
}

export { pickOnce } from './pickOnce';
export type * from './types';
