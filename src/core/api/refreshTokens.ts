import { createId } from '@/platform/ids';
import { runInOneTabAtATime } from '@/platform/tab-lock';
import { AbortedError, throwIfAborted } from '../events/signals';
import { SyncStorage } from '../state/syncStorage';
import { recoverTokensAfterBrowserCrash } from './crashRecovery';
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
import { getRefreshToken, getSignInId, getToken } from './storedTokens';
import { isSessionInOtherBrowserTab } from './tabSession';
import { readTokenPair, storeTokens, type TokenPair } from './tokens';

/*
 * Each refresh replaces both tokens of the session, and the server accepts only the last two refresh
 * tokens. If the app lost the newest tokens, the user would be signed out. So a refresh passes through
 * three layers:
 *
 * 1. `refreshTokens` lets all calls in this tab share one request, and protects new tokens from
 *    browser crashes.
 * 2. `refreshSession` makes the tabs of a browser refresh the tokens one after another.
 * 3. `requestTokens` only sends the request.
 */

async function requestTokens(refreshToken: string, signal: AbortSignal): Promise<TokenPair> {
  const headers = { [API_HEADER_KEYS.REFRESH_TOKEN_KEY]: refreshToken };
  const { data } = await http.post<unknown>(TOKEN_REFRESH_PATH, undefined, { headers, signal });
  const tokens = readTokenPair(data);
  if (!tokens) throw new Error('The response to the token refresh lacks a token');
  return tokens;
}

/**
 * How long the app waits before it uses a new refresh token, so that the browser can write the
 * token to the disk first. Using the new token makes the previous one invalid. If a crash then lost
 * the new token, the user would be signed out.
 */
const DELAY_BEFORE_USING_NEW_REFRESH_TOKEN_MS = 30_000;

/** The newest refresh token that this tab has received, and the time at which it was received. */
let newestToken = { refreshToken: '', receivedAt: 0 };

/** Whether a refresh token is so new that the browser may not have written it to the disk yet. */
function wasTokenJustReceived(refreshToken: string): boolean {
  // Use the absolute value, because the age is negative if the device's clock was set back.
  const ageMs = Math.abs(Date.now() - newestToken.receivedAt);
  return (
    refreshToken === newestToken.refreshToken && ageMs < DELAY_BEFORE_USING_NEW_REFRESH_TOKEN_MS
  );
}

/**
 * How long this tab waits while another tab refreshes the tokens. Afterwards, this tab refreshes
 * them as well, because the other tab may be suspended.
 *
 * Must be less than 10 seconds, because this tab sends no requests while it waits. When the user
 * signs out, the app backs up the user's data, and cancels the backup after 10 seconds without a
 * request.
 */
const OTHER_TAB_TOKEN_REFRESH_TIMEOUT_MS = 5_000;

/**
 * The storage key for the id of the last token refresh. If two tabs refresh the tokens at the same
 * time, the server accepts only the tokens of the later request. The id shows which tab sent that
 * request.
 */
const LAST_REFRESH_ID_KEY = 'last_token_refresh';

/**
 * Returns what has happened to the stored tokens since the snapshot was taken. "refreshed" means
 * that another tab has refreshed them, "replaced" that the user has signed out or signed in again.
 */
function getChangeOfStoredTokens(session: SessionSnapshot): 'none' | 'refreshed' | 'replaced' {
  const storedToken = getRefreshToken();
  if (storedToken === session.refreshToken) return 'none';
  return storedToken && getSignInId() === session.signInId ? 'refreshed' : 'replaced';
}

/** Uses the tokens that another tab has stored. Returns the refresh token. */
function applyTokensFromOtherTab(): string {
  const refreshToken = getRefreshToken() ?? '';
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = getToken() ?? '';
  newestToken = { refreshToken, receivedAt: Date.now() };
  return refreshToken;
}

/**
 * Replaces the tokens of a session, and resolves to the new refresh token. Only one tab may do this
 * at a time.
 */
async function refreshSession(session: SessionSnapshot): Promise<string> {
  const { refreshToken: usedToken, signal } = session;
  // The session may have ended while this tab waited for another tab.
  throwIfAborted(signal);
  if (!usedToken) throw new MissingRefreshTokenError();
  if (getChangeOfStoredTokens(session) === 'refreshed') return applyTokensFromOtherTab();

  const requestId = createId();
  SyncStorage.note(LAST_REFRESH_ID_KEY, requestId);
  const tokens = await requestTokens(usedToken, signal);
  const change = getChangeOfStoredTokens(session);
  if (change === 'replaced') throw new AbortedError('Session changed during token refresh');
  const wasOtherTabLater =
    change === 'refreshed' && SyncStorage.getItem(LAST_REFRESH_ID_KEY) !== requestId;
  if (wasOtherTabLater) return applyTokensFromOtherTab();

  storeTokens(tokens);
  const { refreshToken } = tokens;
  if (refreshToken !== usedToken) newestToken = { refreshToken, receivedAt: Date.now() };
  return refreshToken;
}

/** Refreshes a session's tokens. If the server refuses, signs the user out and rejects. */
async function refreshOrEndSession(session: SessionSnapshot): Promise<string> {
  try {
    return await runInOneTabAtATime('token-refresh', OTHER_TAB_TOKEN_REFRESH_TIMEOUT_MS, () =>
      refreshSession(session),
    );
  } catch (error) {
    handleRefreshFailure(error, session);
    throw error;
  }
}

/** The token refresh that is in flight. Calls with the same refresh token share it. */
let pendingRefresh: { usedToken: string | null; result: Promise<string> } | undefined;

/**
 * Fetches and stores new tokens, and resolves to the new refresh token. Concurrent calls share one
 * request.
 *
 * Within 30 seconds after a refresh, sends no request and resolves to the current refresh token.
 * `DELAY_BEFORE_USING_NEW_REFRESH_TOKEN_MS` explains the reason.
 */
export async function refreshTokens(): Promise<string> {
  const { endedToken } = await recoverTokensAfterBrowserCrash();
  if (isSessionInOtherBrowserTab()) throw new AbortedError('Another tab has the session');
  // If the app is signing the user out because the last token refresh has failed, do not try again.
  const signOutCause = getSignOutCause();
  if (signOutCause) throw signOutCause;

  // Take the snapshot now, because another user may sign in while this tab waits for another tab.
  const session = takeSessionSnapshot();
  const usedToken = session.refreshToken;
  if (usedToken && usedToken === endedToken) throw new AbortedError('The session had ended');
  if (usedToken && wasTokenJustReceived(usedToken)) return usedToken;
  // If a refresh of the same token is in flight, share its result. Do not wait for a refresh of
  // another token: it belongs to an earlier session, or another browser tab has stored new tokens.
  if (pendingRefresh?.usedToken === usedToken) return pendingRefresh.result;

  const refresh = { usedToken, result: refreshOrEndSession(session) };
  pendingRefresh = refresh;
  try {
    return await refresh.result;
  } finally {
    if (pendingRefresh === refresh) pendingRefresh = undefined;
  }
}
