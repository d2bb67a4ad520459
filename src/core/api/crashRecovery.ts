import { isSessionOfStoredUser, readRevertedSessionChange } from './sessionBackup';
import { getRefreshToken, storeTokens } from './tokens';
import { waitWithTimeout } from './waitWithTimeout';

/**
 * The refresh token of a session that had ended before a crash, or null if there is none. The crash
 * has restored this token, because its removal was not on the disk yet.
 */
type EndedSessionToken = string | null;

/**
 * Repairs the stored session if a crash has reverted its last changes. Restores the newest tokens,
 * because the server accepts only the last two refresh tokens.
 */
async function repairStoredSession(): Promise<EndedSessionToken> {
  const reverted = await waitWithTimeout(readRevertedSessionChange());
  const storedToken = getRefreshToken();
  // If nobody is signed in, there is nothing to repair. If the backup could not be read in time,
  // leave the session as it is until the next start.
  if (!storedToken || !reverted || reverted.kind === 'nothing') return null;
  // The user had signed out before the crash.
  if (reverted.kind === 'signOut') return storedToken;

  const { session } = reverted;
  const hasNewestTokens = session.refreshToken === storedToken;
  if (hasNewestTokens) return null;
  // The user had signed in to another account before the crash.
  if (!isSessionOfStoredUser(session)) return storedToken;
  // The crash has reverted only a token refresh, so continue the session with the newest tokens.
  storeTokens(session);
  return null;
}

let recovery: Promise<EndedSessionToken> | undefined;

/**
 * Repairs the stored session after a crash, once for each start of the app. If that session had
 * already ended before the crash, resolves to its refresh token. Never refresh this token:
 * `restoreLostSession` ends the session again at the start of the app. Rejects if the storage is
 * full. The next call then tries again.
 */
export function repairStoredSessionOnce(): Promise<EndedSessionToken> {
  recovery ??= repairStoredSession().catch((error: unknown) => {
    recovery = undefined;
    throw error;
  });
  return recovery;
}
