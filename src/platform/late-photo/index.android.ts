import { requireOptionalNativeModule } from 'expo';
import type { LatePhoto } from './types';

const nativeLatePhoto = requireOptionalNativeModule<{ take(): Promise<LatePhoto | null> }>(
  'OmbrinLatePhoto',
);

/**
 * Android may end the app while the album is open. Resolves to the photo that the user has picked
 * in the meantime, or to null if there is none. Resolves to each photo only once.
 */
export async function takeLatePhoto(): Promise<LatePhoto | null> {
  const photo = await nativeLatePhoto?.take();
  return photo ?? null;
}

export { pickOnce } from './pickOnce';
export type * from './types';
