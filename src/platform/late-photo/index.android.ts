import { requireOptionalNativeModule } from 'expo';
import type { LatePhoto } from './types';

const nativeLatePhoto = requireOptionalNativeModule<{ take(): Promise<LatePhoto | null> }>(
  'OmbrinLatePhoto',
);

/**
 * Resolves to the photo from an album that was open when Android ended the app, or to null.
 * Resolves to each photo only once.
 */
export async function takeLatePhoto(): Promise<LatePhoto | null> {
  const photo = await nativeLatePhoto?.take();
  return photo ?? null;
}

export { pickOnce } from './pickOnce';
export type * from './types';
