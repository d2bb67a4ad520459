import { storageAccess } from '@/platform/storage';
import { API_STORAGES } from '../app/appConfig';
import { DEVICE_ID_KEY, getUUID } from '../app/deviceId';
import { abortSession } from '../events/signals';
import { SyncStorage } from '../state/syncStorage';
import { syncGeneralDataToWidget } from '../widget/tokenEntry';
import { API_HEADER_KEYS, USER_ID_HEADER } from './headers';
import { defaultHeaders } from './http';
import { backUpSession, getSessionOrigin, setSessionOriginWithoutBackup } from './sessionBackup';
import { getRefreshToken, getToken } from './storedTokens';

export { getRefreshToken, getToken };

interface TokenPair {
  accessToken: string;
  refreshToken: string;
}

/**
 * Returns the tokens in the headers or the body of a response. Returns null if one of the two
 * tokens is missing, because the user could not stay signed in with only one of them.
 */
export function readTokenPair(source: unknown): TokenPair | null {
  const values = (source ?? {}) as Record<string, unknown>;
  const accessToken = values[API_HEADER_KEYS.ACCESS_TOKEN_KEY];
  const refreshToken = values[API_HEADER_KEYS.REFRESH_TOKEN_KEY];
  if (typeof accessToken !== 'string' || typeof refreshToken !== 'string') return null;
  return accessToken && refreshToken ? { accessToken, refreshToken } : null;
}

/** Stores the tokens, and uses them for all further requests of the app and the widget. */
export function storeTokens({ accessToken, refreshToken }: TokenPair): void {
  SyncStorage.setItem(API_STORAGES.REFRESH_TOKEN, refreshToken);
  SyncStorage.setItem(API_STORAGES.ACCESS_TOKEN, accessToken);
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = accessToken;
  void backUpSession();
  void syncGeneralDataToWidget();
}

/**
 * Removes the stored tokens from the app and the widget. If the app crashes before the promise
 * resolves, the tokens may come back.
 */
function removeTokens(): Promise<void> {
  SyncStorage.removeItem(API_STORAGES.ACCESS_TOKEN);
  SyncStorage.removeItem(API_STORAGES.REFRESH_TOKEN);
  setSessionOriginWithoutBackup(null);
  void syncGeneralDataToWidget();
  return backUpSession();
}

/** Sends all further requests of the app without the user's token and id. */
function stopSendingIdentity(): void {
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = '';
  delete defaultHeaders[USER_ID_HEADER];
}

/**
 * Makes the app anonymous: removes the user's tokens, stops sending the user's id, and gives the
 * installation a new device id. All of this happens immediately. The promise resolves when the
 * removal is on the disk. If the app crashes before that, the tokens may come back.
 */
export function clearToken(): Promise<void> {
  const removal = removeTokens();
  SyncStorage.removeItem(DEVICE_ID_KEY);
  defaultHeaders[API_HEADER_KEYS.DEVICE_ID_KEY] = getUUID();
  stopSendingIdentity();
  return removal;
}

/**
 * Removes the tokens temporarily, so that no user is signed in if the app restarts. Keeps all other
 * data. Returns a function that restores the tokens.
 */
export function removeTokensTemporarily(): () => void {
  const accessToken = getToken();
  const refreshToken = getRefreshToken();
  const origin = getSessionOrigin();
  void removeTokens();
  // Keep sending the user's id, because the user stays the same.
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = '';
  return () => {
    setSessionOriginWithoutBackup(origin);
    if (accessToken && refreshToken) storeTokens({ accessToken, refreshToken });
  };
}

/*
 * All tabs of a browser share the stored tokens. The following functions are about the session of
 * this tab.
 */

/**
 * Whether another tab has signed in or out, so that this tab must not use the stored session. Only
 * `endSessionInThisTab` changes `canWrite`.
 */
export const isSessionInAnotherTab = (): boolean => !storageAccess.canWrite;

/**
 * Whether this tab is signed in. Does not use the stored tokens, because another tab may have
 * replaced them.
 */
export const isTabSignedIn = (): boolean => !!defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY];

/**
 * Ends the session in this tab until the page is reloaded. Call this when another tab has signed in
 * or out. All tabs share the stored tokens, so the next request of this tab could otherwise use the
 * tokens of another user.
 */
export function endSessionInThisTab(): void {
  // Stop this tab from writing to the storage. `getToken` and `getRefreshToken` then also ignore
  // the stored tokens.
  storageAccess.canWrite = false;
  stopSendingIdentity();
  abortSession();
}
