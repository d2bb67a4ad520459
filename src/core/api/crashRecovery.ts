import { AbortedError } from '../events/signals';
import { readSignInOrSignOutLostInCrash } from './sessionBackup';
import { getRefreshToken } from './storedTokens';
import { storeTokens } from './tokens';
import { waitWithTimeout } from './waitWithTimeout';

/**
 * The refresh token of a session that had ended before a browser crash. The crash has undone its
 * removal from the storage.
 */
let endedToken: string | null = null;

/**
 * Stores the newest tokens again if a browser crash has reverted them. Otherwise, the user might be
 * signed out, because the server accepts only the last two refresh tokens.
 */
async function recoverTokensFromBackup(): Promise<void> {
  const lostChange = await readSignInOrSignOutLostInCrash();
  if (lostChange.kind === 'nothing') return;
  const storedToken = getRefreshToken();
  if (lostChange.kind === 'signOut') {
    endedToken = storedToken;
    return;
  }
  const { session } = lostChange;
  const isNewestTokenStored = session.refreshToken === storedToken;
  if (!storedToken || isNewestTokenStored) return;
  // A new sign-in has ended the session of the stored token.
  if (lostChange.kind === 'signIn') endedToken = storedToken;
  else storeTokens(session);
}

let recovery: Promise<void> | undefined;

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
  recovery ??= recoverTokensFromBackup().catch((error: unknown) => {
    // The storage may be full. Try again at the next call.
    recovery = undefined;
    throw error;
  });
  await waitWithTimeout(recovery);
  // After a new sign-in, the stored token is valid, so compare it with the ended one.
  if (endedToken && endedToken === getRefreshToken()) {
    throw new AbortedError('The session had ended before a crash');
  }
}
