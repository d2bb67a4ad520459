import { AbortedError } from '../events/signals';
import { readChangeLostInCrash } from './sessionBackup';
import { getRefreshToken } from './storedTokens';
import { storeTokens } from './tokens';
import { waitWithTimeout } from './waitWithTimeout';

/** The refresh token of a session that had ended, but that a browser crash has restored. */
let endedRefreshToken: string | null = null;

/**
 * If a browser crash has reverted the stored tokens, stores the newest tokens again, because the
 * server accepts only the last two refresh tokens.
 *
 * Changes nothing if the session changes meanwhile: `readChangeLostInCrash` then finds no change.
 */
async function recoverTokens(): Promise<void> {
  const lostChange = await readChangeLostInCrash();
  const storedToken = getRefreshToken();
  switch (lostChange.kind) {
    case 'nothing':
      return;
    case 'tokenRefresh': {
      const { session } = lostChange;
      if (storedToken && storedToken !== session.refreshToken) storeTokens(session);
      return;
    }
    case 'signOut':
      endedRefreshToken = storedToken;
      return;
    case 'signIn':
      // The crash may have restored the token of an older session, which this sign-in had ended.
      if (storedToken !== lostChange.session.refreshToken) endedRefreshToken = storedToken;
  }
}

/** The running or finished recovery. Undefined before the first call, and after a failure. */
let recovery: Promise<void> | undefined;

/**
 * Call this before using the refresh token. Rejects with AbortedError if the stored session had
 * ended before the crash, and with another error if the storage is full. If the recovery takes more
 * than a few seconds, resolves without the newest tokens, and continues in the background.
 */
export async function recoverTokensAfterBrowserCrash(): Promise<void> {
  recovery ??= recoverTokens().catch((error: unknown) => {
    // Try again at the next call.
    recovery = undefined;
    throw error;
  });
  await waitWithTimeout(recovery);
  // If the user has signed in again, a new token is stored, so do not throw.
  if (endedRefreshToken !== null && endedRefreshToken === getRefreshToken()) {
    throw new AbortedError('The session had ended before a crash');
  }
}
