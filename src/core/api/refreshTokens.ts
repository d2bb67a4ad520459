import { createId } from '@/platform/ids';
import { runInOneTabAtATime } from '@/platform/tab-lock';
import { AbortedError, throwIfAborted } from '../events/signals';
import { SyncStorage } from '../state/syncStorage';
import { restoreTokensAfterBrowserCrash } from './crashRecovery';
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
import { getSignInId } from './storedTokens';
import { isSessionInOtherBrowserTab } from './tabSession';
import {
  getRefreshToken,
  getToken,
  hasOtherTabRefreshedTokens,
  readTokenPair,
  storeTokens,
} from './tokens';

/**
 * How long the app waits before it uses a new refresh token, so that the browser can write the
 * token to the disk first. Using the new token makes the previous one invalid. If a crash then lost
 * the new token, the user would be signed out.
 */
const DELAY_BEFORE_USING_NEW_REFRESH_TOKEN_MS = 30_000;
/**
 * How long this tab waits while another tab refreshes the tokens. Must be less than 10 seconds:
 * this tab sends no request while it waits, and during a sign-out, the backup of the user's data is
 * cancelled after 10 seconds without a request.
 */
const OTHER_TAB_TOKEN_REFRESH_TIMEOUT_MS = 5_000;
/**
 * The storage key for the id of the last token refresh. If two tabs refresh the tokens at the same
 * time, the server accepts only the tokens of the later request. The id shows which tab sent that
 * request.
 */
const LAST_REFRESH_ID_KEY = 'last_token_refresh';
/** The newest refresh token, and when it was received. */
let lastRefresh = { refreshToken: '', time: 0 };

/** The token refresh that is in flight. Calls with the same refresh token share it. */
let pendingRequest: { usedToken: string | null; result: Promise<string> } | undefined;

/**
 * Uses the tokens that another tab has just stored, instead of requesting new ones. Returns the
 * refresh token.
 */
function loadTokensStoredByOtherTab(): string {
  const refreshToken = getRefreshToken() ?? '';
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = getToken() ?? '';
  lastRefresh = { refreshToken, time: Date.now() };
  return refreshToken;
}

interface RefreshedSession {
  usedToken: string | null;
  signInId: string | null;
  snapshot: SessionSnapshot;
}

/**
 * Fetches and stores a new pair of tokens, and resolves to the new refresh token. Only one tab may
 * do this at a time. If two tabs did, the later response would invalidate the tokens of the earlier
 * one.
 */
async function requestNewTokens({
  usedToken,
  signInId,
  snapshot,
}: RefreshedSession): Promise<string> {
  const hasOtherTabRefreshed = (token: string): boolean =>
    hasOtherTabRefreshedTokens(token) && signInId === getSignInId();
  try {
    // The session may have ended while this tab waited for another tab.
    throwIfAborted(snapshot.signal);
    if (!usedToken) throw new MissingRefreshTokenError();
    if (hasOtherTabRefreshed(usedToken)) return loadTokensStoredByOtherTab();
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
      // Another tab has refreshed the same tokens. The server accepts only the tokens of the later
      // request, so use the other tab's tokens if its request was later.
      const wasOtherTabLater = SyncStorage.getItem(LAST_REFRESH_ID_KEY) !== requestId;
      if (wasOtherTabLater) return loadTokensStoredByOtherTab();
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

/**
 * Whether a refresh token was received only a short time ago, and must not be used yet. Otherwise,
 * a browser crash could lose the new token after the server has already invalidated the previous
 * one, and the user would be signed out.
 */
function wasTokenJustReceived(refreshToken: string): boolean {
  // Use the absolute value, because the age is negative if the device's clock was set back.
  const ageMs = Math.abs(Date.now() - lastRefresh.time);
  return (
    refreshToken === lastRefresh.refreshToken && ageMs < DELAY_BEFORE_USING_NEW_REFRESH_TOKEN_MS
  );
}

/** Throws if this tab must not refresh the stored session. */
function throwIfSessionIsOver(): void {
  if (isSessionInOtherBrowserTab()) throw new AbortedError('Another tab has the session');
  // If the app is signing the user out because the last token refresh has failed, do not try again.
  const signOutCause = getSignOutCause();
  if (signOutCause) throw signOutCause;
}

/**
 * Fetches and stores new tokens, and resolves to the new refresh token. Concurrent calls share one
 * request.
 *
 * Within 30 seconds after a refresh, sends no request and resolves to the current refresh token.
 * `DELAY_BEFORE_USING_NEW_REFRESH_TOKEN_MS` explains the reason.
 */
export async function refreshTokens(): Promise<string> {
  const endedToken = await restoreTokensAfterBrowserCrash();
  throwIfSessionIsOver();
  const usedToken = getRefreshToken();
  if (usedToken && usedToken === endedToken) throw new AbortedError('The session had ended');
  if (usedToken && wasTokenJustReceived(usedToken)) return usedToken;
  // If a request with the same token is in flight, use its result. A request with another token
  // belongs to an earlier session, and may never end.
  if (pendingRequest?.usedToken === usedToken) return pendingRequest.result;

  // Take the snapshot now, because another user may sign in while this tab waits for another tab.
  const session = { usedToken, signInId: getSignInId(), snapshot: takeSessionSnapshot() };
  const result = runInOneTabAtATime('token-refresh', OTHER_TAB_TOKEN_REFRESH_TIMEOUT_MS, () =>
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
