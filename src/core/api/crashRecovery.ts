import { isBackupOfSignedInUser, readSignInOrSignOutLostInCrash } from './sessionBackup';
import { getRefreshToken, storeTokens } from './tokens';
import { waitWithTimeout } from './waitWithTimeout';

/**
 * A refresh token that the app must not use, because its session had ended before a browser crash.
 * Null if there is no such token.
 */
type RefreshTokenToIgnore = string | null;

/**
 * Restores the newest tokens from a backup if a browser crash has reverted the stored tokens. The
 * server accepts only the last two refresh tokens.
 */
async function restoreTokensLostInBrowserCrash(): Promise<RefreshTokenToIgnore> {
  const reverted = await waitWithTimeout(readSignInOrSignOutLostInCrash());
  const storedToken = getRefreshToken();
  // Change nothing if nobody is signed in, if the crash has reverted nothing, or if the backup
  // could not be read in time. After a timeout, the next start of the app tries again.
  if (!storedToken || !reverted || reverted.kind === 'nothing') return null;
  // The crash has undone a sign-out, so the storage contains a token again. Return this token,
  // because the app must not use it.
  if (reverted.kind === 'signOut') return storedToken;

  const { session } = reverted;
  const hasNewestTokens = session.refreshToken === storedToken;
  if (hasNewestTokens) return null;
  // The crash has undone a sign-in to another account. The stored token belongs to the previous
  // account, whose session has ended.
  if (!isBackupOfSignedInUser(session)) return storedToken;
  // The user is still signed in, but the browser has crashed before it saved the newest tokens, so
  // store the newest tokens again.
  storeTokens(session);
  return null;
}

let recovery: Promise<RefreshTokenToIgnore> | undefined;

/**
 * Repairs the stored session after a browser crash. Runs only once, unless the repair fails.
 *
 * Resolves to null, or to a refresh token that the app must not use, because its session had ended
 * before the crash.
 */
export function restoreTokensOnceAfterBrowserCrash(): Promise<RefreshTokenToIgnore> {
  recovery ??= restoreTokensLostInBrowserCrash().catch((error: unknown) => {
    recovery = undefined;
    throw error;
  });
  return recovery;
}
