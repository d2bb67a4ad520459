import { logger } from '../diagnostics';
import { getSessionSignal } from '../events/signals';
import { shouldResetSession } from './shouldResetSession';
import { getToken } from './storedTokens';

/** Identifies a session, to check later whether it is still the current one. */
interface SessionSnapshot {
  accessToken: string | null;
  signal: AbortSignal;
}

/** Signs the user out. Set at start-up by `onSessionExpired`. */
let signOut: (() => Promise<void>) | undefined;
/**
 * The failed token refresh that has started a sign-out. Undefined while no such sign-out is
 * running.
 */
let pendingFailure: unknown;
/** Errors of token refreshes that have led to a sign-out, for `isRefreshFailureHandled`. */
const handledFailures = new WeakSet<object>();

/** Sets the function that signs the user out when the tokens can no longer be refreshed. */
export function onSessionExpired(handler: () => Promise<void>): void {
  signOut = handler;
}

/**
 * Whether an error comes from a failed token refresh that already signs the user out. Callers can
 * ignore such an error.
 */
export const isRefreshFailureHandled = (error: unknown): boolean =>
  typeof error === 'object' && error !== null && handledFailures.has(error);

/** Returns the failed token refresh that has started the current sign-out, or undefined. */
export const getPendingRefreshFailure = (): unknown => pendingFailure;

export const takeSessionSnapshot = (): SessionSnapshot => ({
  accessToken: getToken(),
  signal: getSessionSignal(),
});

const isCurrentSession = ({ accessToken, signal }: SessionSnapshot): boolean =>
  accessToken === getToken() && !signal.aborted;

async function endExpiredSession(session: SessionSnapshot): Promise<void> {
  try {
    if (isCurrentSession(session)) await signOut?.();
  } catch (error) {
    logger.error('刷新失败后退出登录失败:', error);
  } finally {
    pendingFailure = undefined;
  }
}

/**
 * Signs the user out if the server will never refresh these tokens again, unless another session
 * has begun.
 */
export function handleRefreshFailure(error: unknown, session: SessionSnapshot): void {
  if (!shouldResetSession(error)) return;
  handledFailures.add(error as object);
  if (!session.accessToken || !isCurrentSession(session) || pendingFailure) return;
  pendingFailure = error;
  // Start the sign-out only after the token refresh has ended. Otherwise, the requests of the
  // sign-out would wait for the refresh, and the refresh would wait for the sign-out.
  void Promise.resolve().then(() => endExpiredSession(session));
}
