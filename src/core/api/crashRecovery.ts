import { isBackupOfSignedInUser, readSignInOrSignOutLostInCrash } from './sessionBackup';
import { getRefreshToken } from './storedTokens';
import { storeTokens } from './tokens';
import { waitWithTimeout } from './waitWithTimeout';

interface TokenRecoveryResult {
  /**
   * The refresh token of a session that has ended. The app had removed this token from the storage,
   * but a browser crash has undone the removal. Do not use the token: `restoreSignedInAccount`
   * deletes it, together with the account's data.
   */
  endedToken?: string;
}

/**
 * Stores the newest tokens again if a browser crash has reverted them. Otherwise, the user might be
 * signed out, because the server accepts only the last two refresh tokens.
 */
async function recoverTokensFromBackup(): Promise<TokenRecoveryResult> {
  const lostChange = await readSignInOrSignOutLostInCrash();
  const storedToken = getRefreshToken();
  if (!storedToken) return {};
  switch (lostChange.kind) {
    case 'nothing':
      return {};
    case 'signOut':
      return { endedToken: storedToken };
    case 'session': {
      const { session } = lostChange;
      if (session.refreshToken === storedToken) return {};
      // If the backup belongs to another user, the user switched accounts shortly before the crash.
      // This ended the session of the stored token, so the app must not use the token.
      if (!isBackupOfSignedInUser(session)) return { endedToken: storedToken };
      storeTokens(session);
      return {};
    }
  }
}

let recovery: Promise<TokenRecoveryResult> | undefined;

/**
 * Repairs the stored tokens after a browser crash. Call this before using the refresh token.
 *
 * If the browser needs more than a few seconds to read the backup, resolves to an empty object. The
 * recovery continues in the background, and the next call waits for the same recovery.
 */
export async function recoverTokensAfterBrowserCrash(): Promise<TokenRecoveryResult> {
  recovery ??= recoverTokensFromBackup().catch((error: unknown) => {
    // The storage may be full. Try again at the next call.
    recovery = undefined;
    throw error;
  });
  return (await waitWithTimeout(recovery)) ?? {};
}
