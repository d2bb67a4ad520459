import { logger } from '../diagnostics';
import { getSessionSignal } from '../events/signals';
import { shouldResetSession } from './shouldResetSession';
import { getRefreshToken, getSignInId, getToken } from './storedTokens';

/*
 * What happens if the server refuses to refresh the tokens of a session:
 *
 * 1. `refreshTokens` passes the error to `handleRefreshFailure`, and then rejects with this error.
 * 2. The app signs the user out. Until that has ended, `refreshTokens` sends no request, and rejects
 *    with the same error at once. So the requests of the sign-out cannot start another sign-out.
 * 3. If the sign-out fails, or cannot start yet, the session is kept. The next request then tries to
 *    refresh the tokens again.
 */

/** The stored session at one moment, to find out later what has changed since. */
export interface SessionSnapshot {
  readonly accessToken: string | null;
  readonly refreshToken: string | null;
  readonly signInId: string | null;
  readonly signal: AbortSignal;
}

export const takeSessionSnapshot = (): SessionSnapshot => ({
  accessToken: getToken(),
  refreshToken: getRefreshToken(),
  signInId: getSignInId(),
  signal: getSessionSignal(),
});

/**
 * Signs the user out. The session layer registers this function at start-up, because this folder
 * must not import from there.
 */
let signOut: (() => Promise<void>) | undefined;

/**
 * Sets the function that signs the user out when the tokens can no longer be refreshed. Replaces
 * the previous function.
 */
export function onSessionExpired(handler: () => Promise<void>): void {
  signOut = handler;
}

/** The token refresh error that caused the sign-out in progress. Undefined at all other times. */
let signOutCause: Error | undefined;

/**
 * While the app signs the user out after a failed token refresh, returns the error of that refresh.
 * Otherwise, returns undefined.
 */
export const getSignOutCause = (): Error | undefined => signOutCause;

/**
 * Errors from token refreshes after which the session must end. They are recorded in this set
 * instead of being wrapped in a class, because callers read the server's response from the original
 * error.
 */
const sessionEndingErrors = new WeakSet<object>();

/**
 * Whether an error comes from a token refresh that has failed for good. Callers can ignore such an
 * error, because `handleRefreshFailure` signs the user out if necessary.
 */
export const isRefreshFailureHandled = (error: unknown): boolean =>
  typeof error === 'object' && error !== null && sessionEndingErrors.has(error);

/** Signs the user out because the tokens could not be refreshed. Never rejects. */
async function signOutOfExpiredSession(cause: Error): Promise<void> {
  signOutCause = cause;
  try {
    await signOut?.();
  } catch (error) {
    logger.error('刷新失败后退出登录失败:', error);
  } finally {
    signOutCause = undefined;
  }
}

/**
 * Handles the failed token refresh of a session. Starts the sign-out if the server will never
 * refresh the session's tokens again. After all other failures, does nothing.
 */
export function handleRefreshFailure(error: unknown, session: SessionSnapshot): void {
  if (!shouldResetSession(error)) return;
  sessionEndingErrors.add(error);
  // The token differs if the user has signed in again, or if another tab has refreshed the tokens.
  const isCurrentSession = session.accessToken === getToken() && !session.signal.aborted;
  const isStillSignedIn = !!session.accessToken && isCurrentSession;
  if (isStillSignedIn && !signOutCause) void signOutOfExpiredSession(error);
}
