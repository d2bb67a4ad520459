import { createId } from '@/platform/ids';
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
  setStoredSignInDetails,
  setStoredSignInId,
} from './storedTokens';

export { getRefreshToken, getToken };

interface TokenPair {
  accessToken: string;
  refreshToken: string;
}

/**
 * Returns the tokens from the headers or the body of a response. Headers and body use the same
 * names, in lower case. Returns null if a token is missing, because a session needs both tokens.
 */
export function readTokenPair(source: unknown): TokenPair | null {
  const values = (source ?? {}) as Record<string, unknown>;
  const accessToken = values[API_HEADER_KEYS.ACCESS_TOKEN_KEY];
  const refreshToken = values[API_HEADER_KEYS.REFRESH_TOKEN_KEY];
  if (typeof accessToken !== 'string' || typeof refreshToken !== 'string') return null;
  return accessToken && refreshToken ? { accessToken, refreshToken } : null;
}

/**
 * The last refresh token that this tab has stored since the page was loaded. With this value, the
 * tab can recognise a token that another tab has stored.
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
 * Begins a new session by storing its tokens. `origin` says how the user has signed in (a
 * `StoredSignInDetails` as JSON), or is null if the caller stores these details afterwards.
 */
export function storeSession({ origin, ...tokens }: TokenPair & { origin: string | null }): void {
  setStoredSignInId(createId());
  setStoredSignInDetails(origin);
  storeTokens(tokens);
}

/**
 * Removes the tokens from the storage, the widget and all further requests. Until the promise
 * resolves, a crash could bring the tokens back.
 */
function removeStoredSignInTokens(): Promise<void> {
  SyncStorage.removeItem(API_STORAGES.ACCESS_TOKEN);
  SyncStorage.removeItem(API_STORAGES.REFRESH_TOKEN);
  setStoredSignInId(null);
  setStoredSignInDetails(null);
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
  const removal = removeStoredSignInTokens();
  SyncStorage.removeItem(DEVICE_ID_KEY);
  defaultHeaders[API_HEADER_KEYS.DEVICE_ID_KEY] = getUUID();
  delete defaultHeaders[USER_ID_HEADER];
  return removal;
}

/**
 * Signs the user out by removing the tokens from the storage. Returns a function that stores the
 * tokens again, to continue the session. Do not call the returned function after another sign-in,
 * because the old tokens would replace the new ones.
 */
export function removeTokensTemporarily(): () => void {
  const accessToken = getToken();
  const refreshToken = getRefreshToken();
  const origin = readStoredSignInDetailsJson();
  void removeStoredSignInTokens();
  return () => {
    if (accessToken && refreshToken) storeSession({ accessToken, refreshToken, origin });
  };
}
