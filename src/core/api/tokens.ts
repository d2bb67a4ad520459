import { API_STORAGES } from '../app/appConfig';
import { DEVICE_ID_KEY, getUUID } from '../app/deviceId';
import { SyncStorage } from '../state/syncStorage';
import { syncGeneralDataToWidget } from '../widget/tokenEntry';
import { API_HEADER_KEYS, USER_ID_HEADER } from './headers';
import { defaultHeaders } from './http';
import { backUpSession } from './sessionBackup';
import {
  getRefreshToken,
  getToken,
  readStoredSignInDetailsJson,
  storeOrRemoveSignInDetails,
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

/**
 * The refresh token that this tab has stored last. Undefined until the tab stores one, even if the
 * storage already contains a token.
 */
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
 * Stores the tokens of a session. `origin` describes the sign-in that began the session (a
 * `StoredSignInDetails` as JSON).
 */
export function storeSession({ origin, ...tokens }: TokenPair & { origin: string | null }): void {
  storeOrRemoveSignInDetails(origin);
  storeTokens(tokens);
}

/**
 * Removes the tokens from the storage, the widget and all further requests. Resolves when the
 * removal is on the disk. An earlier crash may restore the tokens.
 */
function removeTokens(): Promise<void> {
  SyncStorage.removeItem(API_STORAGES.ACCESS_TOKEN);
  SyncStorage.removeItem(API_STORAGES.REFRESH_TOKEN);
  storeOrRemoveSignInDetails(null);
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = '';
  void syncGeneralDataToWidget();
  return backUpSession();
}

/**
 * Makes further requests anonymous: removes the tokens, stops sending the user's id, and creates a
 * new device id. This takes effect immediately, but until the promise resolves, a crash could bring
 * the tokens back.
 */
export function clearToken(): Promise<void> {
  const removal = removeTokens();
  SyncStorage.removeItem(DEVICE_ID_KEY);
  defaultHeaders[API_HEADER_KEYS.DEVICE_ID_KEY] = getUUID();
  delete defaultHeaders[USER_ID_HEADER];
  return removal;
}

/**
 * Removes the stored tokens, and returns a function that stores them again. If the app restarts in
 * between, no user is signed in. Do not call the function after another sign-in, because the old
 * tokens would replace the new ones.
 */
export function removeTokensTemporarily(): () => void {
  const accessToken = getToken();
  const refreshToken = getRefreshToken();
  const origin = readStoredSignInDetailsJson();
  void removeTokens();
  return () => {
    if (accessToken && refreshToken) storeSession({ accessToken, refreshToken, origin });
  };
}
