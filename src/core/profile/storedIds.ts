import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';

/** Returns the id of the signed-in user. In components, use `useProfile` instead. */
export const getUserId = (): string | undefined =>
  SyncStorage.getItem(STORAGE_KEYS.USER_ID) || undefined;

/** Returns the id of the user's linked account in Tascal, the sibling app. */
export const getTascalId = (): string | undefined =>
  SyncStorage.getItem(STORAGE_KEYS.TASCAL_ID) || undefined;

/** Whether an id belongs to the user, either in this app or in the linked sibling app. */
export const isCurrentUserId = (
  id: string | undefined,
  userId: string | undefined,
  linkedId = getTascalId(),
): boolean => !!id && (id === userId || id === linkedId);
