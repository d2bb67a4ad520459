import { requireOptionalNativeModule } from 'expo';
import type { LatePhoto } from './types';

const native = requireOptionalNativeModule<{ take(): Promise<LatePhoto | null> }>(
  'OmbrinLatePhoto',
);

/** What the user chose in the album after the system had ended the app, once. */
export const takeLatePhoto = async (): Promise<LatePhoto | null> => (await native?.take()) ?? null;

export { chooseOnce } from './coming';
export type * from './types';
