import { createId } from '@/platform/ids';
import { runInOneTabAtATime } from '@/platform/tab-lock';
import { AbortedError, throwIfAborted } from '../events/signals';
import { getUserId } from '../profile/storedIds';
import { SyncStorage } from '../state/syncStorage';
import { repairStoredSessionOnce } from './crashRecovery';
import { API_HEADER_KEYS } from './headers';
import { defaultHeaders, http } from './http';
import { TOKEN_REFRESH_PATH } from './paths';
import {
  getSignOutCause,
  handleRefreshFailure,
  takeSessionSnapshot,
  type SessionSnapshot,
} from './sessionExpiry';
import { MissingRefreshTokenError } from './shouldResetSession';
import { isSessionInAnotherTab } from './tabSession';
import {
  getRefreshToken,
  getToken,
  hasOtherTabRefreshedTokens,
  readTokenPair,
  storeTokens,
} from './tokens';

/**
 * How long the app waits before it uses a new refresh token, so that a browser can write it to the
 * disk first. Using the new token makes the previous one invalid. If a crash then lost the new
 * token, the user would be signed out. During the wait, `refreshTokens` returns the new token
 * without a request.
 */
const NEW_REFRESH_TOKEN_DELAY_MS = 30_000;
/**
 * How long this tab waits for the token refresh of another tab. Shorter than the timeouts of a
 * sign-out, which cancel the requests that are in flight.
 */
const OTHER_TAB_TIMEOUT_MS = 5_000;
/** The storage key for the id of the last token refresh that any tab has sent. */
const LAST_REFRESH_ID_KEY = 'last_token_refresh';
/** The newest refresh token, and when it was received. */
let lastRefresh = { refreshToken: '', time: 0 };

/** The token refresh that is in flight. Calls with the same refresh token share it. */
let pendingRequest: { usedToken: string | null; result: Promise<string> } | undefined;

/** Uses the tokens that another tab has just stored, and returns their refresh token. */
function adoptTokensOfOtherTab(): string {
  const refreshToken = getRefreshToken() ?? '';
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = getToken() ?? '';
  lastRefresh = { refreshToken, time: Date.now() };
  return refreshToken;
}

interface RefreshedSession {
  usedToken: string | null;
  userId: string | undefined;
  snapshot: SessionSnapshot;
}

/**
 * Fetches and stores a new pair of tokens, and resolves to the new refresh token. Call this in one
 * tab at a time: each response makes the tokens invalid that another tab has received before.
 */
async function requestNewTokens({
  usedToken,
  userId,
  snapshot,
}: RefreshedSession): Promise<string> {
  const hasOtherTabRefreshed = (token: string): boolean =>
    hasOtherTabRefreshedTokens(token) && userId === getUserId();
  try {
    // The session may have ended while this tab waited for another one.
    throwIfAborted(snapshot.signal);
    if (!usedToken) throw new MissingRefreshTokenError();
    if (hasOtherTabRefreshed(usedToken)) return adoptTokensOfOtherTab();
    const requestId = createId();
    SyncStorage.note(LAST_REFRESH_ID_KEY, requestId);
    const headers = { [API_HEADER_KEYS.REFRESH_TOKEN_KEY]: usedToken };
    const { data } = await http.post<unknown>(TOKEN_REFRESH_PATH, undefined, {
      headers,
      signal: snapshot.signal,
    });
    const tokens = readTokenPair(data);
    if (!tokens) throw new Error('The response to the token refresh lacks a token');
    if (hasOtherTabRefreshed(usedToken)) {
      // The other tab has not waited for this one, or this tab has noticed its tokens late. Only the
      // tokens of the later request are valid.
      const wasOtherTabLater = SyncStorage.getItem(LAST_REFRESH_ID_KEY) !== requestId;
      if (wasOtherTabLater) return adoptTokensOfOtherTab();
    } else if (getRefreshToken() !== usedToken) {
      // The user has signed out or signed in again, so do not store tokens of the old session.
      throw new AbortedError('Session changed during token refresh');
    }
    storeTokens(tokens);
    if (tokens.refreshToken !== usedToken) {
      lastRefresh = { refreshToken: tokens.refreshToken, time: Date.now() };
    }
    return tokens.refreshToken;
  } catch (error) {
    handleRefreshFailure(error, snapshot);
    throw error;
  }
}

/** Whether a refresh token was received so recently that it may not be on the disk yet. */
function wasTokenJustReceived(refreshToken: string): boolean {
  // Use the absolute value, because the age is negative if the device's clock was set back.
  const ageMs = Math.abs(Date.now() - lastRefresh.time);
  return refreshToken === lastRefresh.refreshToken && ageMs < NEW_REFRESH_TOKEN_DELAY_MS;
}

/** Throws if this tab must not refresh the stored session. */
function throwIfSessionIsOver(): void {
  if (isSessionInAnotherTab()) throw new AbortedError('Another tab has the session');
  // If the last refresh has failed, the user is being signed out, so throw the same error again.
  const signOutCause = getSignOutCause();
  if (signOutCause) throw signOutCause;
}

/**
 * Gets a new access token and a new refresh token, stores them, and resolves to the refresh token.
 * Concurrent calls share one request. For 30 seconds after a refresh, sends no request, and resolves
 * to the token that is already stored. Rejects if the session has ended or cannot be refreshed.
 */
export async function refreshTokens(): Promise<string> {
  const endedToken = await repairStoredSessionOnce();
  throwIfSessionIsOver();
  const usedToken = getRefreshToken();
  if (usedToken && usedToken === endedToken) throw new AbortedError('The session had ended');
  if (usedToken && wasTokenJustReceived(usedToken)) return usedToken;
  // Share the pending request only if it uses the same token. A request with another token belongs
  // to an earlier session, and may hang on a dead connection.
  if (pendingRequest?.usedToken === usedToken) return pendingRequest.result;

  // Take the snapshot now, because another user may sign in while this tab waits for another one.
  const session = { usedToken, userId: getUserId(), snapshot: takeSessionSnapshot() };
  const result = runInOneTabAtATime('token-refresh', OTHER_TAB_TIMEOUT_MS, () =>
    requestNewTokens(session),
  );
  const request = { usedToken, result };
  pendingRequest = request;
  try {
    return await request.result;
  } finally {
    if (pendingRequest === request) pendingRequest = undefined;
  }
}
