import { storageRights } from '@/platform/storage';
import { API_STORAGES } from '../app/appConfig';
import { DEVICE_ID_KEY, getUUID } from '../app/deviceId';
import { abortSession } from '../events/signals';
import { SyncStorage } from '../state/syncStorage';
import { syncGeneralDataToWidget } from '../widget/tokenEntry';
import { API_HEADER_KEYS, USER_ID_HEADER } from './headers';
import { defaultHeaders } from './http';
import { copySession, getSessionOrigin, setSessionOrigin } from './sessionCopy';
import { getRefreshToken, getToken } from './storedTokens';

export { getRefreshToken, getToken };

/** Another tab has taken this one's place, and with it the session. */
export const isSessionGivenUp = (): boolean => !storageRights.canWrite;

interface TokenPair {
  accessToken: string;
  refreshToken: string;
}

/** The pair in a reply's headers or body. Half a pair is none: it would lock the user out. */
export function readTokenPair(source: unknown): TokenPair | null {
  const values = (source ?? {}) as Record<string, unknown>;
  const accessToken = values[API_HEADER_KEYS.ACCESS_TOKEN_KEY];
  const refreshToken = values[API_HEADER_KEYS.REFRESH_TOKEN_KEY];
  if (typeof accessToken !== 'string' || typeof refreshToken !== 'string') return null;
  return accessToken && refreshToken ? { accessToken, refreshToken } : null;
}

export function storeTokens({ accessToken, refreshToken }: TokenPair): void {
  SyncStorage.setItem(API_STORAGES.REFRESH_TOKEN, refreshToken);
  SyncStorage.setItem(API_STORAGES.ACCESS_TOKEN, accessToken);
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = accessToken;
  void copySession();
  void syncGeneralDataToWidget();
}

function removeTokens(): Promise<void> {
  SyncStorage.removeItem(API_STORAGES.ACCESS_TOKEN);
  SyncStorage.removeItem(API_STORAGES.REFRESH_TOKEN);
  setSessionOrigin(null);
  return copySession();
}

/**
 * Forgets who was signed in; the installation goes on under a new device id. Resolves when no crash
 * can bring the tokens back.
 */
export function clearToken(): Promise<void> {
  const isGone = removeTokens();
  SyncStorage.removeItem(DEVICE_ID_KEY);
  defaultHeaders[API_HEADER_KEYS.DEVICE_ID_KEY] = getUUID();
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = '';
  delete defaultHeaders[USER_ID_HEADER];
  return isGone;
}

/**
 * Takes the tokens out of the store, so that the next start finds nobody signed in; everything else
 * stays as it is. The result puts them back.
 */
export function setTokensAside(): () => void {
  const accessToken = getToken();
  const refreshToken = getRefreshToken();
  const origin = getSessionOrigin();
  void removeTokens();
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = '';
  void syncGeneralDataToWidget();
  return () => {
    setSessionOrigin(origin);
    if (accessToken && refreshToken) storeTokens({ accessToken, refreshToken });
  };
}

/** Whether this tab speaks for a user. What is stored may be another tab's sign-in. */
export const usesSession = (): boolean => !!defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY];

/**
 * Ends the session in this tab alone, until the page is loaded anew. All tabs share what is
 * stored, and by the next request that may be somebody else's tokens.
 */
export function giveUpSession(): void {
  storageRights.canWrite = false;
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = '';
  delete defaultHeaders[USER_ID_HEADER];
  abortSession();
}
