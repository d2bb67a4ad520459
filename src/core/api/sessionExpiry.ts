import { logger } from '../diagnostics';
import { getSessionSignal } from '../events/signals';
import { shouldResetSession } from './shouldResetSession';
import { getToken } from './storedTokens';

interface SessionMark {
  accessToken: string | null;
  signal: AbortSignal;
}

let endSession: (() => Promise<void>) | undefined;
let pendingFailure: unknown;
const handledFailures = new WeakSet<object>();

/** Names what ends the session once its tokens cannot be refreshed any more. */
export function onSessionExpired(handler: () => Promise<void>): void {
  endSession = handler;
}

/** The session is being ended because of this error already, so the caller has nothing to do. */
export const isRefreshFailureHandled = (error: unknown): boolean =>
  typeof error === 'object' && error !== null && handledFailures.has(error);

/** The failure whose sign-out still runs. */
export const getPendingRefreshFailure = (): unknown => pendingFailure;

export const markSession = (): SessionMark => ({
  accessToken: getToken(),
  signal: getSessionSignal(),
});

const isCurrent = ({ accessToken, signal }: SessionMark): boolean =>
  accessToken === getToken() && !signal.aborted;

async function expire(session: SessionMark): Promise<void> {
  try {
    if (isCurrent(session)) await endSession?.();
  } catch (error) {
    logger.error('刷新失败后退出登录失败:', error);
  } finally {
    pendingFailure = undefined;
  }
}

/** Ends the session that the refresh started in, if the failure is final and it still lasts. */
export function handleRefreshFailure(error: unknown, session: SessionMark): void {
  if (!shouldResetSession(error)) return;
  handledFailures.add(error as object);
  if (!session.accessToken || !isCurrent(session) || pendingFailure) return;
  pendingFailure = error;
  // Later, not within the failed call: the sign-out sends requests of its own, which would wait
  // for the refresh that waits for them.
  void Promise.resolve().then(() => expire(session));
}
