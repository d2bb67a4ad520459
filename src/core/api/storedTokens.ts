import { storageAccess } from '@/platform/storage';
import { API_STORAGES } from '../app/appConfig';
import { SyncStorage } from '../state/syncStorage';

/*
 * Import as little as possible here, because browsers must download this file and its imports
 * before they can show the first page.
 */

/** The storage keys of the values that make up a session. Change them with `changeStoredSession`. */
export const SESSION_STORAGE_KEYS = {
  accessToken: API_STORAGES.ACCESS_TOKEN,
  refreshToken: API_STORAGES.REFRESH_TOKEN,
  signInId: 'sign_in_id',
  signInDetailsJson: 'session_origin',
} as const;

/**
 * Returns a stored value of the session. Returns null if another browser tab has signed in or out,
 * because the value may then belong to another user. In this case, `canWrite` is false.
 */
const readStoredToken = (key: string): string | null =>
  storageAccess.canWrite ? SyncStorage.getItem(key) : null;

export const getToken = (): string | null => readStoredToken(SESSION_STORAGE_KEYS.accessToken);

export const getRefreshToken = (): string | null =>
  readStoredToken(SESSION_STORAGE_KEYS.refreshToken);

/**
 * Returns the id of the sign-in that began the stored session. To find out whether a session is
 * still the current one, compare this id, because a token refresh replaces the tokens. Returns null
 * if nobody is signed in, or if the session began in an early version of the app.
 */
export const getSignInId = (): string | null => readStoredToken(SESSION_STORAGE_KEYS.signInId);

/** Returns the data of the sign-in that began the current session: a `StoredSignInDetails` as JSON. */
export const readStoredSignInDetailsJson = (): string | null =>
  SyncStorage.getItem(SESSION_STORAGE_KEYS.signInDetailsJson);

/**
 * The storage key for the data of an unfinished sign-in. While this key has a value, only the
 * sign-in may change the stored user id, because it still needs the previous user's id.
 */
export const UNFINISHED_SIGN_IN_KEY = 'unfinished_sign_in';

/** Whether a user is signed in on this device. Does not ask the server. */
export const checkIsLoggedIn = (): boolean => !!getToken();
