import { AbortedError } from '../events/signals';
import { readChangeLostInCrash } from './sessionBackup';
import { getRefreshToken } from './storedTokens';
import { storeTokens } from './tokens';
import { waitWithTimeout } from './waitWithTimeout';

/**
 * Stores the newest tokens again if a browser crash has reverted them, because the server accepts
 * only the last two refresh tokens. If the crash has restored an ended session, resolves to the
 * refresh token of this session, which must not be used.
 */
async function recoverTokensOrFindEndedSession(): Promise<string | null> {
  const lostChange = await readChangeLostInCrash();
  const storedToken = getRefreshToken();
  switch (lostChange.kind) {
    case 'nothing':
      return null;
    case 'tokenRefresh': {
      const { session } = lostChange;
      if (storedToken && storedToken !== session.refreshToken) storeTokens(session);
      return null;
    }
    case 'signOut':
      return storedToken;
    case 'signIn':
      // Return only the token of an older session, which the last sign-in has ended.
      return storedToken === lostChange.session.refreshToken ? null : storedToken;
  }
}

/** The running or finished recovery. Undefined before the first call, and after a failure. */
let recovery: Promise<string | null> | undefined;

/**
 * Call this before using the refresh token. Rejects with AbortedError if the stored session had
 * ended before the crash. If the recovery takes more than a few seconds, resolves without the
 * newest tokens, and continues in the background.
 */
export async function recoverTokensAfterBrowserCrash(): Promise<void> {
  recovery ??= recoverTokensOrFindEndedSession().catch((error: unknown) => {
    // The storage may be full. Try again at the next call.
    recovery = undefined;
    throw error;
  });
  const endedToken = await waitWithTimeout(recovery);
  // If the user has signed in again, a new token is stored, so do not throw.
  if (endedToken && endedToken === getRefreshToken()) {
    throw new AbortedError('The session had ended before a crash');
  }
}
