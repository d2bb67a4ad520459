import { requireOptionalNativeModule } from 'expo';
import type { LatePhoto } from './types';

const native = requireOptionalNativeModule<{ take(): Promise<LatePhoto | null> }>(
  'OmbrinLatePhoto',
);

/**
 * Returns the photo that the user picked after the system had ended the app, or null. A photo is
 * returned only once.
 */
export async function takeLatePhoto(): Promise<LatePhoto | null> {
  const photo = await native?.take();
  return photo ?? null;
}

export { pickOnce } from './pickOnce';
export type * from './types';
