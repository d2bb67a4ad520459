import { logger } from '../diagnostics';
import { getSessionSignal } from '../events/signals';
import { shouldResetSession } from './shouldResetSession';
import { getToken } from './storedTokens';

/** Identifies a session, to check later whether it is still the current one. */
interface SessionSnapshot {
  accessToken: string | null;
  signal: AbortSignal;
}

let signOut: (() => Promise<void>) | undefined;
/** The error of the refresh that has led to a sign-out, until that has ended. */
let pendingFailure: unknown;
const handledFailures = new WeakSet<object>();

/** Sets the function that signs the user out when the tokens can no longer be refreshed. */
export function onSessionExpired(handler: () => Promise<void>): void {
  signOut = handler;
}

/** Whether this error already leads to a sign-out, so that the caller need not handle it. */
export const isRefreshFailureHandled = (error: unknown): boolean =>
  typeof error === 'object' && error !== null && handledFailures.has(error);

/** The error that has led to the sign-out in progress. Undefined if there is none. */
export const getPendingRefreshFailure = (): unknown => pendingFailure;

export const captureSession = (): SessionSnapshot => ({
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

/** Signs the user out if the server will never refresh these tokens, and the session is current. */
export function handleRefreshFailure(error: unknown, session: SessionSnapshot): void {
  if (!shouldResetSession(error)) return;
  handledFailures.add(error as object);
  if (!session.accessToken || !isCurrentSession(session) || pendingFailure) return;
  pendingFailure = error;
  // Start the sign-out after the refresh has failed. Its own requests would otherwise wait for the
  // refresh, and the refresh for them.
  void Promise.resolve().then(() => endExpiredSession(session));
}
