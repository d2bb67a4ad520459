import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';

/** The signed-in user's id, for code that has no screen to read the profile in. */
export const getUserId = (): string | undefined =>
  SyncStorage.getItem(STORAGE_KEYS.USER_ID) || undefined;

/** The linked account of the sibling app. */
export const getTascalId = (): string | undefined =>
  SyncStorage.getItem(STORAGE_KEYS.TASCAL_ID) || undefined;

/** Whether an id is the user's, who may have acted as the linked account. */
export const isOwnId = (
  id: string | undefined,
  userId: string | undefined,
  linkedId = getTascalId(),
): boolean => !!id && (id === userId || id === linkedId);
