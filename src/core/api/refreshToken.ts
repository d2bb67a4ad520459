import { AbortedError } from '../events/signals';
import { API_HEADER_KEYS } from './headers';
import { http } from './http';
import { TOKEN_REFRESH_PATH } from './paths';
import { belongsToStoredUser, readRevertedChange } from './sessionBackup';
import {
  getPendingRefreshFailure,
  handleRefreshFailure,
  takeSessionSnapshot,
} from './sessionExpiry';
import { NO_REFRESH_TOKEN_MESSAGE } from './shouldResetSession';
import { getRefreshToken, isSessionInAnotherTab, readTokenPair, storeTokens } from './tokens';
import { waitWithTimeout } from './waitWithTimeout';

/**
 * For this long after a token refresh, do not use the new refresh token, so that it is safely on
 * the disk first. Browsers write stored data only some seconds later. If a crash loses the new
 * token, the app restarts with the previous one, which the server accepts only until the new one is
 * used. In the meantime, callers get the tokens that were just received, without a request.
 */
const DISK_WRITE_TIME_MS = 30_000;
let lastRefresh = { refreshToken: '', time: 0 };

/** The token refresh that is in flight. Calls with the same refresh token share it. */
let pendingRequest: { usedToken: string | null; result: Promise<string> } | undefined;

/** Fetches and stores a new pair of tokens, and resolves to the new refresh token. */
async function requestNewTokens(usedToken: string | null): Promise<string> {
  const session = takeSessionSnapshot();
  try {
    // Skip the request, because the server requires a refresh token and would respond with status
    // 401.
    if (!usedToken) throw new Error(NO_REFRESH_TOKEN_MESSAGE, { cause: { status: 401 } });
    const headers = { [API_HEADER_KEYS.REFRESH_TOKEN_KEY]: usedToken };
    const { data } = await http.post<unknown>(TOKEN_REFRESH_PATH, undefined, { headers });
    const tokens = readTokenPair(data);
    if (!tokens) throw new Error('The response to the token refresh lacks a token');
    // If the user has signed out or signed in again, do not store tokens of the old session.
    if (getRefreshToken() !== usedToken) {
      throw new AbortedError('Session changed during token refresh');
    }
    storeTokens(tokens);
    if (tokens.refreshToken !== usedToken) {
      lastRefresh = { refreshToken: tokens.refreshToken, time: Date.now() };
    }
    return tokens.refreshToken;
  } catch (error) {
    handleRefreshFailure(error, session);
    throw error;
  }
}

/** Whether a refresh token was received so recently that it may not be on the disk yet. */
function wasJustReceived(refreshToken: string): boolean {
  // The age is negative if the device's clock was set back.
  const ageMs = Math.abs(Date.now() - lastRefresh.time);
  return refreshToken === lastRefresh.refreshToken && ageMs < DISK_WRITE_TIME_MS;
}

let crashRecovery: Promise<void> | undefined;
/**
 * The refresh token of an ended session that a crash has restored, because the removal of the token
 * was not on the disk yet. Never refresh this token: the app ends the session again during
 * start-up.
 */
let endedToken: string | null = null;

/**
 * Repairs the stored session if a crash has reverted its last changes. Restores the newest tokens,
 * because the server accepts only the last two refresh tokens. If the session had ended before the
 * crash, prevents a refresh of its tokens.
 */
async function restoreTokensAfterCrash(): Promise<void> {
  const lost = await waitWithTimeout(readRevertedChange());
  const storedToken = getRefreshToken();
  if (!storedToken || !lost || lost.kind === 'nothing') return;
  if (lost.kind === 'signOut') {
    endedToken = storedToken;
    return;
  }
  if (lost.session.refreshToken === storedToken) return;
  if (belongsToStoredUser(lost.session)) storeTokens(lost.session);
  else endedToken = storedToken;
}

/**
 * Gets new tokens and resolves to the refresh token. Calls during a refresh share its result.
 * Rejects if the session has ended or cannot be refreshed.
 */
export async function refreshToken(): Promise<string> {
  crashRecovery ??= restoreTokensAfterCrash();
  await crashRecovery;
  if (isSessionInAnotherTab()) throw new AbortedError('Another tab has the session');
  const pendingFailure = getPendingRefreshFailure();
  if (pendingFailure) throw pendingFailure;

  const usedToken = getRefreshToken();
  if (usedToken && usedToken === endedToken) throw new AbortedError('The session had ended');
  if (usedToken && wasJustReceived(usedToken)) return usedToken;
  // Share the request only for the same token. A request with another token belongs to an earlier
  // session, and may hang on a dead connection.
  if (pendingRequest?.usedToken === usedToken) return pendingRequest.result;

  const request = { usedToken, result: requestNewTokens(usedToken) };
  pendingRequest = request;
  try {
    return await request.result;
  } finally {
    if (pendingRequest === request) pendingRequest = undefined;
  }
}
