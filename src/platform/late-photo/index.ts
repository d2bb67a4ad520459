import type { RecoveredPhoto } from './types';

/** Always resolves to null, because only Android can end the app while the album is open. */
export const takePhotoPickedBeforeRestart = async (): Promise<RecoveredPhoto | null> => null;

export { pickUnlessPhotoPending } from './pickUnlessPhotoPending';
export type * from './types';
