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
async function restoreTokensFromBackup(): Promise<RefreshTokenToIgnore> {
  const reverted = await waitWithTimeout(readSignInOrSignOutLostInCrash());
  const storedToken = getRefreshToken();
  // `reverted` is undefined if the backup could not be read in time. The next start of the app then
  // tries again.
  if (!storedToken || !reverted || reverted.kind === 'nothing') return null;
  // The user had signed out, but the browser crash has brought the old token back. Return this
  // token, so that the caller can recognise and ignore it.
  if (reverted.kind === 'signOut') return storedToken;

  const { session } = reverted;
  const hasNewestTokens = session.refreshToken === storedToken;
  if (hasNewestTokens) return null;
  // Before the crash, the user had switched to another account, so the session of the stored token
  // has ended. Return this token, so that the caller can recognise and ignore it.
  if (!isBackupOfSignedInUser(session)) return storedToken;
  // The user is still signed in, but the browser has crashed before it saved the newest tokens, so
  // store the newest tokens again.
  storeTokens(session);
  return null;
}

let recovery: Promise<RefreshTokenToIgnore> | undefined;

/**
 * Repairs the stored tokens after a browser crash. If the crash has brought back the refresh token
 * of an ended session, resolves to this token, so that the caller does not use it, and otherwise
 * resolves to null.
 */
export function restoreTokensAfterBrowserCrash(): Promise<RefreshTokenToIgnore> {
  recovery ??= restoreTokensFromBackup().catch((error: unknown) => {
    recovery = undefined;
    throw error;
  });
  return recovery;
}
