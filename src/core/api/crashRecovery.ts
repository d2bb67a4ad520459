import { AbortedError } from '../events/signals';
import { readChangeLostInCrash } from './sessionBackup';
import { getRefreshToken } from './storedTokens';
import { storeTokens } from './tokens';
import { waitWithTimeout } from './waitWithTimeout';

/**
 * Stores the newest tokens again if a browser crash has reverted them. Otherwise, the user might be
 * signed out, because the server accepts only the last two refresh tokens.
 *
 * If the stored session had already ended before the crash, changes nothing and resolves to the
 * refresh token of this session. In all other cases, resolves to null.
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
      // If another token is stored, the new sign-in has ended the session of that token.
      return storedToken === lostChange.session.refreshToken ? null : storedToken;
  }
}

/** The running or finished recovery. Undefined before the first call, and after a failure. */
let recovery: Promise<string | null> | undefined;

/**
 * Repairs the stored tokens after a browser crash. Call this before using the refresh token.
 *
 * Rejects with AbortedError if the stored session had ended before the crash.
 * `restoreSignedInAccount` deletes such a session, together with the account's data.
 *
 * If the browser needs more than a few seconds to read the backup, resolves without the repair. The
 * recovery continues in the background, and the next call waits for the same recovery.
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
