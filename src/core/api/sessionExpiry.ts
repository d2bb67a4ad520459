import { logger } from '../diagnostics';
import type { SessionSnapshot } from './sessionSnapshot';
import { shouldResetSession } from './shouldResetSession';
import { getToken } from './storedTokens';

/*
 * Signs the user out if the server refuses to refresh the session's tokens. If the sign-out fails,
 * the session is kept, and the next request tries to refresh the tokens again.
 */

let signOut: (() => Promise<void>) | undefined;

/**
 * Sets the function that signs the user out. The session layer calls this at start-up, because this
 * folder must not import from there.
 */
export function onSessionExpired(handler: () => Promise<void>): void {
  signOut = handler;
}

let signOutCause: Error | undefined;

/**
 * While the app signs the user out because of a failed token refresh, returns the error of that
 * refresh. Otherwise, returns undefined.
 */
export const getSignOutCause = (): Error | undefined => signOutCause;

/** Never rejects. */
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

/** The errors for which `handleRefreshFailure` has ended the session, or found it already ended. */
const handledErrors = new WeakSet<object>();

/**
 * Whether an error comes from a token refresh that the server has refused for good. Callers need
 * not show such an error or sign the user out: `handleRefreshFailure` has already done what is
 * necessary.
 */
export const isRefreshFailureHandled = (error: unknown): boolean =>
  typeof error === 'object' && error !== null && handledErrors.has(error);

/**
 * Call this if the tokens of a session could not be refreshed. Starts the sign-out if the server
 * will never refresh them. Does nothing after a temporary error.
 */
export function handleRefreshFailure(error: unknown, session: SessionSnapshot): void {
  if (!shouldResetSession(error)) return;
  handledErrors.add(error);
  // The token differs if the user has signed in again, or if another tab has refreshed the tokens.
  const isCurrentSession = session.accessToken === getToken() && !session.signal.aborted;
  const isStillSignedIn = !!session.accessToken && isCurrentSession;
  if (isStillSignedIn && !signOutCause) void signOutOfExpiredSession(error);
}
