import { belongsToStoredUser, readRevertedChange } from './sessionBackup';
import { getRefreshToken, storeTokens } from './tokens';
import { waitWithTimeout } from './waitWithTimeout';

/**
 * The refresh token of a session that had ended before a crash. The crash has restored this token,
 * because its removal was not on the disk yet. Never refresh it: the app ends the session again
 * during start-up.
 */
let endedToken: string | null = null;

/**
 * Repairs the stored session if a crash has reverted its last changes. Restores the newest tokens,
 * because the server accepts only the last two refresh tokens. If the session had ended before the
 * crash, prevents a refresh of its tokens. If the backup cannot be read in time, changes nothing
 * until the next start.
 */
async function restoreTokensAfterCrash(): Promise<void> {
  const reverted = await waitWithTimeout(readRevertedChange());
  const storedToken = getRefreshToken();
  if (!storedToken || !reverted || reverted.kind === 'nothing') return;
  if (reverted.kind === 'session') {
    const { session } = reverted;
    const hasNewestTokens = session.refreshToken === storedToken;
    if (hasNewestTokens) return;
    if (belongsToStoredUser(session)) {
      storeTokens(session);
      return;
    }
  }
  // Before the crash, the user had signed out or signed in to another account, so the stored
  // session has ended.
  endedToken = storedToken;
}

let recovery: Promise<void> | undefined;

/**
 * Repairs the stored session after a crash, once for each start of the app. Rejects if the storage
 * is full. The next call then tries again.
 */
export function recoverSessionOnce(): Promise<void> {
  recovery ??= restoreTokensAfterCrash().catch((error: unknown) => {
    recovery = undefined;
    throw error;
  });
  return recovery;
}

/**
 * Whether a refresh token belongs to a session that had ended before a crash. Call this only after
 * `recoverSessionOnce`.
 */
export const belongsToEndedSession = (refreshToken: string): boolean => refreshToken === endedToken;
