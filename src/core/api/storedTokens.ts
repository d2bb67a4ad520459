import { storageAccess } from '@/platform/storage';
import { API_STORAGES } from '../app/appConfig';
import { SyncStorage } from '../state/syncStorage';

/*
 * Import as little as possible here, because browsers must download this file and its imports
 * before they can show the first page.
 */

/**
 * Returns a stored token. Returns null if another browser tab has signed in or out, because the
 * token may then belong to another user. In this case, `canWrite` is false.
 */
const readToken = (key: string): string | null =>
  storageAccess.canWrite ? SyncStorage.getItem(key) : null;

export const getToken = (): string | null => readToken(API_STORAGES.ACCESS_TOKEN);

export const getRefreshToken = (): string | null => readToken(API_STORAGES.REFRESH_TOKEN);

const SIGN_IN_DETAILS_STORAGE_KEY = 'session_origin';

/** Returns the data of the sign-in that began the current session: a `StoredSignInDetails` as JSON. */
export const readStoredSignInDetailsJson = (): string | null =>
  SyncStorage.getItem(SIGN_IN_DETAILS_STORAGE_KEY);

/**
 * Stores or removes the data of the sign-in that began the session. Call `backUpSession`
 * afterwards. Otherwise, a browser crash could revert this change.
 */
export function storeOrRemoveSignInDetails(signInJson: string | null): void {
  if (signInJson) SyncStorage.setItem(SIGN_IN_DETAILS_STORAGE_KEY, signInJson);
  else SyncStorage.removeItem(SIGN_IN_DETAILS_STORAGE_KEY);
}

/** Whether a user is signed in on this device. Does not ask the server. */
export const checkIsLoggedIn = (): boolean => !!getToken();
