import { AbortedError } from '../events/signals';
import { API_HEADER_KEYS } from './headers';
import { http } from './http';
import { REFRESH_PATH } from './paths';
import { belongsToStoredUser, readLostChange } from './sessionBackup';
import { captureSession, getPendingRefreshFailure, handleRefreshFailure } from './sessionExpiry';
import { NO_REFRESH_TOKEN_MESSAGE } from './shouldResetSession';
import { getRefreshToken, hasAnotherTabSession, readTokenPair, storeTokens } from './tokens';
import { waitWithTimeout } from './waitWithTimeout';

/**
 * A browser writes stored tokens to the disk some seconds later. If it crashes before that, the app
 * restarts with the old refresh token, which the server accepts until the new one is used. So a new
 * refresh token must not be used for this long. In this time, callers get the tokens that were just
 * received, without a request.
 */
const DISK_WRITE_TIME_MS = 30_000;
let lastRefresh = { refreshToken: '', time: 0 };

/** The request in flight, which all callers with the same refresh token share. */
let pendingRequest: { usedToken: string | null; result: Promise<string> } | undefined;

/** Fetches and stores a new pair of tokens, and resolves to the new refresh token. */
async function requestTokens(usedToken: string | null): Promise<string> {
  const session = captureSession();
  try {
    // The server would return the same status.
    if (!usedToken) throw new Error(NO_REFRESH_TOKEN_MESSAGE, { cause: { status: 401 } });
    const headers = { [API_HEADER_KEYS.REFRESH_TOKEN_KEY]: usedToken };
    const { data } = await http.post<unknown>(REFRESH_PATH, undefined, { headers });
    const tokens = readTokenPair(data);
    if (!tokens) throw new Error('The response to the token refresh lacks a token');
    // After a sign-out or another sign-in, these tokens must not bring the old session back.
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

/** Whether a refresh token may not be on the disk yet. */
function wasJustReceived(refreshToken: string): boolean {
  // The age is negative if the device's clock was set back.
  const ageMs = Math.abs(Date.now() - lastRefresh.time);
  return refreshToken === lastRefresh.refreshToken && ageMs < DISK_WRITE_TIME_MS;
}

let crashRecovery: Promise<void> | undefined;
/**
 * The refresh token of a session that had ended before a crash brought it back. The start-up of the
 * app is about to end it again.
 */
let endedToken: string | null = null;

/**
 * A crash can revert several token refreshes, but the server accepts only the last two refresh
 * tokens, so the newest ones are restored first. A crash can also revert a sign-out. The session
 * must not be refreshed then.
 */
async function recoverFromCrash(): Promise<void> {
  const lost = await waitWithTimeout(readLostChange());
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
  crashRecovery ??= recoverFromCrash();
  await crashRecovery;
  if (hasAnotherTabSession()) throw new AbortedError('Another tab has the session');
  const pendingFailure = getPendingRefreshFailure();
  if (pendingFailure) throw pendingFailure;

  const usedToken = getRefreshToken();
  if (usedToken && usedToken === endedToken) throw new AbortedError('The session had ended');
  if (usedToken && wasJustReceived(usedToken)) return usedToken;
  // A request with another token belongs to an earlier session, and may hang on a dead connection.
  if (pendingRequest?.usedToken === usedToken) return pendingRequest.result;

  const request = { usedToken, result: requestTokens(usedToken) };
  pendingRequest = request;
  try {
    return await request.result;
  } finally {
    if (pendingRequest === request) pendingRequest = undefined;
  }
}
