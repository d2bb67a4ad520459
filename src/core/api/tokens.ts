import { storageAccess } from '@/platform/storage';
import { API_STORAGES } from '../app/appConfig';
import { DEVICE_ID_KEY, getUUID } from '../app/deviceId';
import { abortSession } from '../events/signals';
import { SyncStorage } from '../state/syncStorage';
import { syncGeneralDataToWidget } from '../widget/tokenEntry';
import { API_HEADER_KEYS, USER_ID_HEADER } from './headers';
import { defaultHeaders } from './http';
import { backUpSession, getSessionOrigin, setSessionOrigin } from './sessionBackup';
import { getRefreshToken, getToken } from './storedTokens';

export { getRefreshToken, getToken };

/** Whether another tab has signed in or out, so that this tab must not use the stored session. */
export const isSessionInAnotherTab = (): boolean => !storageAccess.canWrite;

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

/** Removes the stored tokens. Until the promise resolves, a crash could restore them. */
function removeTokens(): Promise<void> {
  SyncStorage.removeItem(API_STORAGES.ACCESS_TOKEN);
  SyncStorage.removeItem(API_STORAGES.REFRESH_TOKEN);
  setSessionOrigin(null);
  return backUpSession();
}

/**
 * Removes the user's tokens and gives the installation a new device id. Resolves when the change is
 * on the disk. A crash before then could restore the tokens.
 */
export function clearToken(): Promise<void> {
  const removal = removeTokens();
  SyncStorage.removeItem(DEVICE_ID_KEY);
  defaultHeaders[API_HEADER_KEYS.DEVICE_ID_KEY] = getUUID();
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = '';
  delete defaultHeaders[USER_ID_HEADER];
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
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = '';
  void syncGeneralDataToWidget();
  return () => {
    setSessionOrigin(origin);
    if (accessToken && refreshToken) storeTokens({ accessToken, refreshToken });
  };
}

/**
 * Whether this tab is signed in. Does not use the stored tokens, because another tab may have
 * replaced them.
 */
export const isTabSignedIn = (): boolean => !!defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY];

/**
 * Ends the session in this tab until the page is reloaded. Call it when another tab has signed in
 * or out: all tabs share the stored tokens, so the next request could use another user's.
 */
export function endSessionInThisTab(): void {
  storageAccess.canWrite = false;
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = '';
  delete defaultHeaders[USER_ID_HEADER];
  abortSession();
}
