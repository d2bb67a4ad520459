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
/** Set while the app signs the user out after a failed token refresh: the error of that refresh. */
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
 * Whether an error comes from a failed token refresh that ends the session. Callers can ignore such
 * an error, because the app signs the user out.
 */
export const isRefreshFailureHandled = (error: unknown): boolean =>
  typeof error === 'object' && error !== null && tokenRefreshErrorsToIgnore.has(error);

/**
 * Returns the error of the last token refresh while the app signs the user out because of this
 * error. Otherwise, returns undefined.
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
  // Requests of the sign-out may need new tokens, too. `refreshTokens` then rejects with this error
  // at once, because another token refresh would also fail.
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
