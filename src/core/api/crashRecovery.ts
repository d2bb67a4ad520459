import { isSessionOfStoredUser, readSignInOrSignOutLostInCrash } from './sessionBackup';
import { getRefreshToken, storeTokens } from './tokens';
import { waitWithTimeout } from './waitWithTimeout';

/**
 * A refresh token that a crash has restored, although its session had already ended. Null if there
 * is none.
 */
type RefreshTokenToIgnore = string | null;

/**
 * Repairs the session after a crash, which may have restored old tokens in the storage. Stores the
 * newest tokens again, because the server accepts only the last two refresh tokens.
 */
async function repairTokensAfterCrash(): Promise<RefreshTokenToIgnore> {
  const reverted = await waitWithTimeout(readSignInOrSignOutLostInCrash());
  const storedToken = getRefreshToken();
  // Keep the session if nobody is signed in, if the crash has reverted nothing, or if reading the
  // backup took too long. After a timeout, the next start of the app tries again.
  if (!storedToken || !reverted || reverted.kind === 'nothing') return null;
  // The user had signed out before the crash, so the stored token must not be used any more.
  if (reverted.kind === 'signOut') return storedToken;

  const { session } = reverted;
  const hasNewestTokens = session.refreshToken === storedToken;
  if (hasNewestTokens) return null;
  // The crash has reverted a sign-in to another account, so the stored token belongs to an ended
  // session.
  if (!isSessionOfStoredUser(session)) return storedToken;
  // The user is still signed in, but the crash has restored older tokens, so store the newest
  // tokens again.
  storeTokens(session);
  return null;
}

let recovery: Promise<RefreshTokenToIgnore> | undefined;

/**
 * Repairs the stored session after a crash, once for each start of the app. If the storage is full,
 * rejects, and the next call tries again.
 *
 * A crash can bring back a session that had already ended. In that case, resolves to the session's
 * refresh token, which the caller must not use.
 */
export function repairTokensOnceAfterCrash(): Promise<RefreshTokenToIgnore> {
  recovery ??= repairTokensAfterCrash().catch((error: unknown) => {
    recovery = undefined;
    throw error;
  });
  return recovery;
}
