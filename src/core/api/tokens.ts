import { API_STORAGES } from '../app/appConfig';
import { DEVICE_ID_KEY, getUUID } from '../app/deviceId';
import { SyncStorage } from '../state/syncStorage';
import { syncGeneralDataToWidget } from '../widget/tokenEntry';
import { API_HEADER_KEYS, USER_ID_HEADER } from './headers';
import { defaultHeaders } from './http';
import { backUpSession } from './sessionBackup';
import {
  getRefreshToken,
  getSessionSignInJson,
  getToken,
  storeSessionSignIn,
} from './storedTokens';

export { getRefreshToken, getToken };

interface TokenPair {
  accessToken: string;
  refreshToken: string;
}

/**
 * Returns the tokens in the headers or the body of a response. The names are in lower case in both.
 * Returns null if one of the two tokens is missing, because the user could not stay signed in with
 * only one of them.
 */
export function readTokenPair(source: unknown): TokenPair | null {
  const values = (source ?? {}) as Record<string, unknown>;
  const accessToken = values[API_HEADER_KEYS.ACCESS_TOKEN_KEY];
  const refreshToken = values[API_HEADER_KEYS.REFRESH_TOKEN_KEY];
  if (typeof accessToken !== 'string' || typeof refreshToken !== 'string') return null;
  return accessToken && refreshToken ? { accessToken, refreshToken } : null;
}

/** The refresh token that this tab has stored last. Undefined after the app starts. */
let refreshTokenOfThisTab: string | undefined;

/**
 * Stores new tokens of the current session, and uses them for all further requests of the app and
 * the widget.
 */
export function storeTokens({ accessToken, refreshToken }: TokenPair): void {
  refreshTokenOfThisTab = refreshToken;
  SyncStorage.setItem(API_STORAGES.REFRESH_TOKEN, refreshToken);
  SyncStorage.setItem(API_STORAGES.ACCESS_TOKEN, accessToken);
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = accessToken;
  void backUpSession();
  void syncGeneralDataToWidget();
}

/** Whether another tab has refreshed the session since this tab has read `usedToken`. */
export function hasOtherTabRefreshedTokens(usedToken: string): boolean {
  const refreshToken = getRefreshToken();
  return !!refreshToken && refreshToken !== usedToken && refreshToken !== refreshTokenOfThisTab;
}

/**
 * Stores the tokens of a new or restored session, and the sign-in from which they come
 * (`SessionSignIn` as JSON).
 */
export function storeSession({ origin, ...tokens }: TokenPair & { origin: string | null }): void {
  storeSessionSignIn(origin);
  storeTokens(tokens);
}

/**
 * Removes the tokens from the storage, the widget and all further requests. If the app crashes
 * before the promise resolves, the tokens may come back.
 */
function removeTokens(): Promise<void> {
  SyncStorage.removeItem(API_STORAGES.ACCESS_TOKEN);
  SyncStorage.removeItem(API_STORAGES.REFRESH_TOKEN);
  storeSessionSignIn(null);
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = '';
  void syncGeneralDataToWidget();
  return backUpSession();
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
  delete defaultHeaders[USER_ID_HEADER];
  return removal;
}

/**
 * Removes the tokens temporarily, so that no user is signed in if the app restarts. Keeps all other
 * data, and still sends the user's id, because the user stays the same. Returns a function that
 * restores the tokens. Do not call that function after another sign-in, because it would replace
 * the new tokens.
 */
export function removeTokensTemporarily(): () => void {
  const accessToken = getToken();
  const refreshToken = getRefreshToken();
  const origin = getSessionSignInJson();
  void removeTokens();
  return () => {
    if (accessToken && refreshToken) storeSession({ accessToken, refreshToken, origin });
  };
}
