import { logger } from '../diagnostics';
import { getSessionSignal } from '../events/signals';
import { shouldResetSession } from './shouldResetSession';
import { getToken } from './storedTokens';

/** Identifies a session, to check later whether it is still the current one. */
export interface SessionSnapshot {
  accessToken: string | null;
  signal: AbortSignal;
}

/*
 * What happens if the server refuses to refresh the tokens of a session:
 *
 * 1. `refreshTokens` passes the error to `handleRefreshFailure`, and then rejects with this error.
 * 2. The app signs the user out. Until that has ended, `refreshTokens` sends no request, and rejects
 *    with the same error at once. So the requests of the sign-out cannot start another sign-out.
 * 3. If the sign-out fails, or cannot start yet, the session is kept. The next request then tries to
 *    refresh the tokens again.
 */

/** `cause` is the error of the failed token refresh. */
type SessionExpiryState = { kind: 'none' } | { kind: 'signingOut'; cause: unknown };

let expiryState: SessionExpiryState = { kind: 'none' };

/**
 * Signs the user out. The session layer registers this function at start-up, because this folder
 * must not import from there.
 */
let signOut: (() => Promise<void>) | undefined;

/**
 * Errors of failed token refreshes that have ended the session. The errors are remembered here, not
 * wrapped in a class, because callers read the server's response from the original error.
 */
const sessionEndingErrors = new WeakSet<object>();

/**
 * Sets the function that signs the user out when the tokens can no longer be refreshed. Replaces
 * the previous function.
 */
export function onSessionExpired(handler: () => Promise<void>): void {
  signOut = handler;
}

/**
 * Whether an error comes from a failed token refresh that ends the session. Callers can ignore such
 * an error, because the app signs the user out.
 */
export const isRefreshFailureHandled = (error: unknown): boolean =>
  typeof error === 'object' && error !== null && sessionEndingErrors.has(error);

/**
 * While the app signs the user out after a failed token refresh, returns the error of that refresh.
 * Otherwise, returns undefined.
 */
export const getSignOutCause = (): unknown =>
  expiryState.kind === 'signingOut' ? expiryState.cause : undefined;

export const takeSessionSnapshot = (): SessionSnapshot => ({
  accessToken: getToken(),
  signal: getSessionSignal(),
});

const isCurrentSession = ({ accessToken, signal }: SessionSnapshot): boolean =>
  accessToken === getToken() && !signal.aborted;

/**
 * Signs the user out of a session whose tokens cannot be refreshed. Does nothing if the session is
 * already over. Never rejects.
 */
async function signOutOfExpiredSession(session: SessionSnapshot, cause: unknown): Promise<void> {
  expiryState = { kind: 'signingOut', cause };
  try {
    // Let the current token refresh reject first. Otherwise, a request of the sign-out could wait
    // for that refresh.
    await Promise.resolve();
    if (isCurrentSession(session)) await signOut?.();
  } catch (error) {
    logger.error('刷新失败后退出登录失败:', error);
  } finally {
    expiryState = { kind: 'none' };
  }
}

/** Ends the session if the error means that the server will never refresh its tokens again. */
export function handleRefreshFailure(error: unknown, session: SessionSnapshot): void {
  if (!shouldResetSession(error)) return;
  sessionEndingErrors.add(error as object);
  // If the user has signed out or signed in again during the token refresh, the expired session is
  // already over.
  const isStillSignedIn = !!session.accessToken && isCurrentSession(session);
  if (isStillSignedIn && expiryState.kind === 'none') void signOutOfExpiredSession(session, error);
}
