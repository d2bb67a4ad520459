import { AbortedError } from '../events/signals';
import { recoverTokensAfterBrowserCrash } from './crashRecovery';
import { isRefreshTokenTooNewToUse } from './newRefreshToken';
import { refreshSession } from './refreshSession';
import { getSignOutCause, handleRefreshFailure } from './sessionExpiry';
import { takeSessionSnapshot, type SessionSnapshot } from './sessionSnapshot';
import { isSessionInOtherBrowserTab } from './tabSession';

/** Refreshes a session's tokens. If the server refuses, signs the user out and rejects. */
async function refreshOrEndSession(session: SessionSnapshot): Promise<string> {
  try {
    return await refreshSession(session);
  } catch (error) {
    handleRefreshFailure(error, session);
    throw error;
  }
}

/** The token refresh that is in flight. Calls with the same refresh token share it. */
let pendingRefresh: { usedToken: string | null; result: Promise<string> } | undefined;

/**
 * Refreshes the tokens, and resolves to the new refresh token. If the tokens are less than 30
 * seconds old, keeps them: the browser must write a refresh token to the disk before its first use.
 */
export async function ensureNewTokens(): Promise<string> {
  // Do this first, because the recovery can replace the stored tokens.
  await recoverTokensAfterBrowserCrash();
  if (isSessionInOtherBrowserTab()) throw new AbortedError('Another tab has the session');
  // If the app is signing the user out because the last token refresh has failed, do not try again.
  // Otherwise, the requests of the sign-out would start another sign-out.
  const signOutCause = getSignOutCause();
  if (signOutCause) throw signOutCause;

  // Take the snapshot now, because another user may sign in while this tab waits for another tab.
  const session = takeSessionSnapshot();
  const usedToken = session.refreshToken;
  if (usedToken && isRefreshTokenTooNewToUse(usedToken)) return usedToken;
  // If a refresh of the same token is in flight, share its result. The token differs if the user
  // has signed in again, or if another browser tab has stored new tokens.
  if (pendingRefresh?.usedToken === usedToken) return pendingRefresh.result;

  const refresh = { usedToken, result: refreshOrEndSession(session) };
  pendingRefresh = refresh;
  try {
    return await refresh.result;
  } finally {
    if (pendingRefresh === refresh) pendingRefresh = undefined;
  }
}
