import { AbortedError } from '../events/signals';
import { API_HEADER_KEYS } from './headers';
import { http } from './http';
import { REFRESH_PATH } from './paths';
import { isOfStoredUser, readLostSession } from './sessionCopy';
import { getPendingRefreshFailure, handleRefreshFailure, markSession } from './sessionExpiry';
import { NO_REFRESH_TOKEN } from './shouldResetSession';
import { getRefreshToken, isSessionGivenUp, readTokenPair, storeTokens } from './tokens';
import { waitBriefly } from './waitBriefly';

/**
 * A browser writes the new tokens to the disk some seconds later. If it crashes before that, it
 * comes back with the old refresh token, which is good until the new one is used. So a second
 * renewal waits, and whoever asks for one gets the tokens of the first.
 */
const WRITING_TIME = 30_000;
let renewal = { refreshToken: '', time: 0 };

let running: { usedToken: string | null; result: Promise<string> } | undefined;

async function requestTokens(usedToken: string | null): Promise<string> {
  const session = markSession();
  try {
    // The server would say so, too.
    if (!usedToken) throw new Error(NO_REFRESH_TOKEN, { cause: { status: 401 } });
    const headers = { [API_HEADER_KEYS.REFRESH_TOKEN_KEY]: usedToken };
    const { data } = await http.post<unknown>(REFRESH_PATH, undefined, { headers });
    const tokens = readTokenPair(data);
    if (!tokens) throw new Error('The token refresh gave no full pair of tokens');
    // Whoever signed out or in meanwhile must not get the former session back.
    if (getRefreshToken() !== usedToken) {
      throw new AbortedError('Session changed during token refresh');
    }
    storeTokens(tokens);
    if (tokens.refreshToken !== usedToken) {
      renewal = { refreshToken: tokens.refreshToken, time: Date.now() };
    }
    return tokens.refreshToken;
  } catch (error) {
    handleRefreshFailure(error, session);
    throw error;
  }
}

let makingUp: Promise<void> | undefined;
/** Of a session that a crash has brought back, and that the start is about to end once more. */
let endedToken: string | null = null;

/**
 * A crash may have taken back more than one renewal, and the server knows only the last two tokens.
 * It may also have taken back a sign-out, and no renewal may keep that session alive.
 */
async function makeUpForCrash(): Promise<void> {
  const lost = await waitBriefly(readLostSession());
  const storedToken = getRefreshToken();
  if (!storedToken || lost === undefined || lost?.refreshToken === storedToken) return;
  if (lost && isOfStoredUser(lost)) storeTokens(lost);
  else endedToken = storedToken;
}

/** Gets a new pair of tokens, once for all who ask meanwhile. Resolves to the refresh token. */
export async function refreshToken(): Promise<string> {
  await (makingUp ??= makeUpForCrash());
  if (isSessionGivenUp()) throw new AbortedError('Another tab has the session');
  const pendingFailure = getPendingRefreshFailure();
  if (pendingFailure) throw pendingFailure;
  const usedToken = getRefreshToken();
  if (usedToken && usedToken === endedToken) throw new AbortedError('The session had ended');
  // A clock that has been put back meanwhile must not make it new for hours.
  const age = Math.abs(Date.now() - renewal.time);
  const isNew = usedToken === renewal.refreshToken && age < WRITING_TIME;
  if (usedToken && isNew) return usedToken;
  // A refresh of another token belongs to a former session, and may hang on a dead line.
  if (running?.usedToken === usedToken) return running.result;
  const own = { usedToken, result: requestTokens(usedToken) };
  running = own;
  try {
    return await own.result;
  } finally {
    if (running === own) running = undefined;
  }
}
