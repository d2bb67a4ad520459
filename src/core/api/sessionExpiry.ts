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
 * If the server refuses to refresh the tokens, `handleRefreshFailure` signs the user out. If the
 * sign-out fails, or cannot start yet, the session is kept. The next request then tries to refresh
 * the tokens again.
 */

/**
 * The function that signs the user out. `onSessionExpired` sets this function when the app starts.
 */
let signOut: (() => Promise<void>) | undefined;
/**
 * Why the user is being signed out: the error of the failed token refresh. Undefined while there is
 * no such sign-out.
 */
let signOutCause: unknown;
/** Errors of failed token refreshes that need no error message. See `isRefreshFailureHandled`. */
const tokenRefreshErrorsToIgnore = new WeakSet<object>();

/**
 * Sets the function that signs the user out when the tokens can no longer be refreshed. Replaces
 * the previous function.
 */
export function onSessionExpired(handler: () => Promise<void>): void {
  signOut = handler;
}

/**
 * Whether an error comes from a failed token refresh that has ended its session. Callers can ignore
 * such an error, because the user is signed out or has already signed in again.
 */
export const isRefreshFailureHandled = (error: unknown): boolean =>
  typeof error === 'object' && error !== null && tokenRefreshErrorsToIgnore.has(error);

/**
 * Returns the error of the token refresh if the user is being signed out because that refresh has
 * failed. Otherwise, returns undefined.
 */
export const getSignOutCause = (): unknown => signOutCause;

export const takeSessionSnapshot = (): SessionSnapshot => ({
  accessToken: getToken(),
  signal: getSessionSignal(),
});

const isCurrentSession = ({ accessToken, signal }: SessionSnapshot): boolean =>
  accessToken === getToken() && !signal.aborted;

/** Signs the user out, unless the session has ended in the meantime. Never rejects. */
async function endExpiredSession(session: SessionSnapshot): Promise<void> {
  try {
    if (isCurrentSession(session)) await signOut?.();
  } catch (error) {
    logger.error('刷新失败后退出登录失败:', error);
  } finally {
    signOutCause = undefined;
  }
}

/**
 * Begins to sign the user out after the session has expired. Does nothing if the user has already
 * signed out, or if the sign-out has already begun.
 */
function startSignOut(cause: unknown, session: SessionSnapshot): void {
  // If the user has signed out or signed in again during the token refresh, the expired session is
  // already over.
  const isStillSignedIn = !!session.accessToken && isCurrentSession(session);
  const isSigningOut = signOutCause !== undefined;
  if (!isStillSignedIn || isSigningOut) return;
  // If a request of the sign-out needs new tokens, `refreshTokens` throws this error. Another token
  // refresh would fail as well.
  signOutCause = cause;
  // Begin the sign-out in a microtask, after the current token refresh has rejected. Otherwise, a
  // request of the sign-out could wait for that refresh.
  void Promise.resolve().then(() => endExpiredSession(session));
}

/** Ends the session if the error means that the server will never refresh its tokens again. */
export function handleRefreshFailure(error: unknown, session: SessionSnapshot): void {
  if (!shouldResetSession(error)) return;
  tokenRefreshErrorsToIgnore.add(error as object);
  startSignOut(error, session);
}
