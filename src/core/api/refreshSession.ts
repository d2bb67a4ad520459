import { createId } from '@/platform/ids';
import { runInOneTabAtATime } from '@/platform/tab-lock';
import { AbortedError, throwIfAborted } from '../events/signals';
import { SyncStorage } from '../state/syncStorage';
import { API_HEADER_KEYS } from './headers';
import { defaultHeaders, http } from './http';
import { recordNewRefreshToken } from './newRefreshToken';
import { TOKEN_REFRESH_PATH } from './paths';
import type { SessionSnapshot } from './sessionSnapshot';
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
    const tokenFromOtherTab = findTokenFromOtherTab(session);
    if (tokenFromOtherTab) return applyTokensFromOtherTab(tokenFromOtherTab);

    const requestId = createId();
    SyncStorage.trySetItem(LAST_REFRESH_ID_KEY, requestId);
    const tokens = await requestTokens(usedToken, signal);

    const simultaneousToken = findTokenFromOtherTab(session);
    const wasOtherTabLater = SyncStorage.getItem(LAST_REFRESH_ID_KEY) !== requestId;
    if (simultaneousToken && wasOtherTabLater) return applyTokensFromOtherTab(simultaneousToken);

    // Another tab may have sent a later request that is still running. If so, that tab will replace
    // these tokens.
    storeTokens(tokens);
    if (tokens.refreshToken !== usedToken) recordNewRefreshToken(tokens.refreshToken);
    return tokens.refreshToken;
  });

/**
 * Returns the refresh token that another tab has stored since the snapshot was taken, or undefined
 * if the token has not changed. Throws AbortedError if the user has signed out or signed in again.
 */
function findTokenFromOtherTab(session: SessionSnapshot): string | undefined {
  const storedToken = getRefreshToken();
  if (storedToken === session.refreshToken) return undefined;
  const isSameSession = getSignInId() === session.signInId;
  if (storedToken && isSameSession) return storedToken;
  throw new AbortedError('Session changed during token refresh');
}

/** Makes all further requests use the access token that another tab has stored. */
function applyTokensFromOtherTab(refreshToken: string): string {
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
