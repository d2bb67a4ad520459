import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';

/**
 * Returns the id of the signed-in user. In components, use `useProfile` instead, which re-renders
 * them when the profile has loaded.
 */
export const getUserId = (): string | undefined =>
  SyncStorage.getItem(STORAGE_KEYS.USER_ID) || undefined;

/** Returns the user's id in Tascal, the sibling app, if the accounts are linked. */
export const getTascalId = (): string | undefined =>
  SyncStorage.getItem(STORAGE_KEYS.TASCAL_ID) || undefined;

/** Whether an id is the user's id in this app, or the user's id in Tascal, the sibling app. */
export const isCurrentUserId = (
  id: string | undefined,
  userId: string | undefined,
  linkedId = getTascalId(),
): boolean => !!id && (id === userId || id === linkedId);
