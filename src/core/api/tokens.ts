import { createId } from '@/platform/ids';
import { DEVICE_ID_KEY, getUUID } from '../app/deviceId';
import { SyncStorage } from '../state/syncStorage';
import { syncGeneralDataToWidget } from '../widget/tokenEntry';
import { API_HEADER_KEYS, USER_ID_HEADER } from './headers';
import { defaultHeaders } from './http';
import { changeStoredSession, type StoredSession } from './sessionBackup';
import { getRefreshToken, getToken, readStoredSignInDetailsJson } from './storedTokens';

export interface TokenPair {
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
 * Changes the tokens, and maybe other values, of the stored session. Also updates the widget, and
 * the access token that the app sends with requests. Resolves when a browser crash can no longer
 * undo the change.
 */
function changeTokens(
  changes: Partial<StoredSession> & Pick<StoredSession, 'accessToken' | 'refreshToken'>,
): Promise<void> {
  const backup = changeStoredSession(changes);
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = changes.accessToken ?? '';
  void syncGeneralDataToWidget();
  return backup;
}

/** Stores new tokens of the current session, and uses them from now on. */
export function storeTokens({ accessToken, refreshToken }: TokenPair): void {
  void changeTokens({ refreshToken, accessToken });
}

/**
 * Begins a new session by storing its tokens. `signInDetailsJson` says how the user has signed in (a
 * `StoredSignInDetails` as JSON), or is null if the caller stores these details afterwards.
 */
export function storeSession({
  accessToken,
  refreshToken,
  signInDetailsJson,
}: TokenPair & { signInDetailsJson: string | null }): void {
  // Store the access token last, because the user is signed in as soon as it is stored.
  void changeTokens({ signInId: createId(), signInDetailsJson, refreshToken, accessToken });
}

/**
 * Ends the session on this device by removing everything that `storeSession` has stored. This takes
 * effect immediately, but until the promise resolves, a browser crash could bring the tokens back.
 */
const removeSession = (): Promise<void> =>
  changeTokens({ accessToken: null, refreshToken: null, signInId: null, signInDetailsJson: null });

/**
 * Ends the session like `removeSession`. Also replaces the device id and stops sending the user's
 * id, so that the server cannot link later requests to this user.
 */
export function removeSessionAndDeviceId(): Promise<void> {
  const removal = removeSession();
  SyncStorage.removeItem(DEVICE_ID_KEY);
  defaultHeaders[API_HEADER_KEYS.DEVICE_ID_KEY] = getUUID();
  delete defaultHeaders[USER_ID_HEADER];
  return removal;
}

/**
 * Ends the session, and returns a function that begins a new session with the same tokens. Do not
 * call the returned function after another sign-in, because it would overwrite the new tokens.
 */
export function suspendSession(): () => void {
  const accessToken = getToken();
  const refreshToken = getRefreshToken();
  const signInDetailsJson = readStoredSignInDetailsJson();
  void removeSession();
  return () => {
    if (accessToken && refreshToken) storeSession({ accessToken, refreshToken, signInDetailsJson });
  };
}
