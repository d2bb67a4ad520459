import { createId } from '@/platform/ids';
import { runInOneTabAtATime } from '@/platform/tab-lock';
import { AbortedError, throwIfAborted } from '../events/signals';
import { SyncStorage } from '../state/syncStorage';
import { API_HEADER_KEYS } from './headers';
import { defaultHeaders, http } from './http';
import { recordNewRefreshToken } from './newRefreshToken';
import { TOKEN_REFRESH_PATH } from './paths';
import type { SessionSnapshot } from './sessionExpiry';
import { MissingRefreshTokenError } from './shouldResetSession';
import { getRefreshToken, getSignInId, getToken } from './storedTokens';
import { readTokenPair, storeTokens, type TokenPair } from './tokens';

/**
 * After this time, this tab refreshes the tokens itself, because the other tab may be suspended.
 * Must be less than 10 seconds. This tab sends no requests while it waits, so
 * `runWithServerIdleTimeout` could otherwise cancel the backup of the user's data at a sign-out.
 */
const OTHER_TAB_TOKEN_REFRESH_TIMEOUT_MS = 5_000;

/**
 * The storage key for the id of the last token refresh. If two tabs refresh the tokens at the same
 * time, the server accepts only the tokens of the later request. The id shows which tab sent that
 * request.
 */
const LAST_REFRESH_ID_KEY = 'last_token_refresh';

/**
 * Replaces the tokens of a session, and resolves to the new refresh token. The tabs of a browser do
 * this one after another. If another tab has just refreshed the tokens, uses its tokens.
 */
export const refreshSession = (session: SessionSnapshot): Promise<string> =>
  runInOneTabAtATime('token-refresh', OTHER_TAB_TOKEN_REFRESH_TIMEOUT_MS, async () => {
    const { refreshToken: usedToken, signal } = session;
    // The session may have ended while this tab waited for another tab.
    throwIfAborted(signal);
    if (!usedToken) throw new MissingRefreshTokenError();
    throwIfSessionReplaced(session);
    if (getRefreshToken() !== usedToken) return applyTokensFromOtherTab();

    const requestId = createId();
    SyncStorage.note(LAST_REFRESH_ID_KEY, requestId);
    const tokens = await requestTokens(usedToken, signal);

    throwIfSessionReplaced(session);
    const hasOtherTabStoredTokens = getRefreshToken() !== usedToken;
    const wasOtherTabLater = SyncStorage.getItem(LAST_REFRESH_ID_KEY) !== requestId;
    if (hasOtherTabStoredTokens && wasOtherTabLater) return applyTokensFromOtherTab();

    storeTokens(tokens);
    if (tokens.refreshToken !== usedToken) recordNewRefreshToken(tokens.refreshToken);
    return tokens.refreshToken;
  });

/**
 * Throws AbortedError if the user has signed out or signed in again since the snapshot was taken.
 * Does not throw if another tab has only refreshed the tokens of the session.
 */
function throwIfSessionReplaced(session: SessionSnapshot): void {
  const storedToken = getRefreshToken();
  if (storedToken === session.refreshToken) return;
  const isSameSession = !!storedToken && getSignInId() === session.signInId;
  if (!isSameSession) throw new AbortedError('Session changed during token refresh');
}

/** Uses the tokens that another tab has stored. Returns the refresh token. */
function applyTokensFromOtherTab(): string {
  const refreshToken = getRefreshToken() ?? '';
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = getToken() ?? '';
  recordNewRefreshToken(refreshToken);
  return refreshToken;
}

async function requestTokens(refreshToken: string, signal: AbortSignal): Promise<TokenPair> {
  const headers = { [API_HEADER_KEYS.REFRESH_TOKEN_KEY]: refreshToken };
  const { data } = await http.post<unknown>(TOKEN_REFRESH_PATH, undefined, { headers, signal });
  const tokens = readTokenPair(data);
  if (!tokens) throw new Error('The response to the token refresh lacks a token');
  return tokens;
}
