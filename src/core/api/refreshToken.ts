import { API_HEADER_KEYS } from './headers';
import { http } from './http';
import { REFRESH_PATH } from './paths';
import { getPendingRefreshFailure, handleRefreshFailure, markSession } from './sessionExpiry';
import { NO_REFRESH_TOKEN } from './shouldResetSession';
import { getRefreshToken, readTokenPair, storeTokens } from './tokens';

let running: Promise<string> | undefined;

async function requestTokens(): Promise<string> {
  const session = markSession();
  const usedToken = getRefreshToken();
  try {
    if (!usedToken) throw new Error(NO_REFRESH_TOKEN);
    const headers = { [API_HEADER_KEYS.REFRESH_TOKEN_KEY]: usedToken };
    const { data } = await http.post<unknown>(REFRESH_PATH, undefined, { headers });
    const tokens = readTokenPair(data);
    if (!tokens) throw new Error('The token refresh gave no full pair of tokens');
    // Whoever signed out or in meanwhile must not get the former session back.
    if (getRefreshToken() !== usedToken) throw new Error('Session changed during token refresh');
    storeTokens(tokens);
    return tokens.refreshToken;
  } catch (error) {
    handleRefreshFailure(error, session);
    throw error;
  }
}

/** Gets a new pair of tokens, once for all who ask meanwhile. Resolves to the refresh token. */
export async function refreshToken(): Promise<string> {
  const pendingFailure = getPendingRefreshFailure();
  if (pendingFailure) throw pendingFailure;
  running ??= requestTokens().finally(() => {
    running = undefined;
  });
  return running;
}
