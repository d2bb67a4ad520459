import { getSignOutCause } from '@/core/api/sessionExpiry';
import { logger } from '@/core/diagnostics';
import { AbortedError, appEvents, EVENTS, throwIfAborted } from '@/core/events';
import { hideToast } from '@/platform/toast';
import { openScreenAndCloseOthers } from '@/session';
import { getPostLoginRoute } from '../afterSignIn/getPostLoginRoute';
import { uploadMomentsMissingInCloud } from '../afterSignIn/restoreMoments';
import type { SignInDetailsWithTokens, SignInMethod } from './authApi';
import { cancelAccountDeletionAndSignIn, getTokenToCancelAccountDeletion } from './cancelDeletion';
import { checkAuth } from './checkAuth';
import { ACCOUNT_TOAST_OPTIONS, showSignInError } from './failures';
import { NewSession } from './NewSession';
import { beginSignInAttempt, markSignInComplete } from './signInAttempt';
import { switchDeviceToAccount, type AccountSwitchResult } from './switchDeviceToAccount';
import { trackLoginFailed } from './trackLogin';

/*
 * A sign-in has four steps. `signIn`, at the end of this file, runs them in this order:
 * 1. `requestSignIn` sends the user's code or token to the server.
 * 2. `NewSession.begin` stores the tokens from the response. The account is now signed in.
 * 3. `switchDeviceToAccount` replaces the previous account's data with this account's posts.
 * 4. `finishSignIn` loads the profile and the roles (AI characters), and opens the first screen.
 *
 * If the app closes during step 3, its next start repeats the sign-in from step 2, with the stored
 * response. If the app closes during step 4, its next start loads the profile and the roles.
 */

/** How a sign-in ended. If a sign-in fails, `signIn` rejects instead. */
export type SignInOutcome =
  | 'signedIn'
  /** The user has left the sign-in page, begun another sign-in or signed out. */
  | 'cancelled'
  /**
   * The user is signed in, but the roles could not be loaded. The user has already seen an error.
   * When the user leaves the sign-in page, the app signs the user out.
   */
  | 'signedInWithoutRoles';

/**
 * Sends the sign-in request. If the account is scheduled for deletion, sends a second request,
 * which cancels the deletion and signs the user in.
 */
async function requestSignIn(
  request: () => Promise<SignInDetailsWithTokens>,
  attempt: AbortSignal,
): Promise<SignInDetailsWithTokens> {
  try {
    return await request();
  } catch (error) {
    throwIfAborted(attempt);
    const cancelToken = getTokenToCancelAccountDeletion(error);
    if (!cancelToken) throw error;
    return cancelAccountDeletionAndSignIn(cancelToken);
  }
}

/**
 * Loads the account's profile and roles, and opens the first screen. If the roles cannot be loaded,
 * opens no screen and resolves to "signedInWithoutRoles".
 */
async function finishSignIn(
  isSignUp: boolean,
  { isRebound, needsBackup }: AccountSwitchResult,
  session: NewSession,
): Promise<'signedIn' | 'signedInWithoutRoles'> {
  const isReady = await session.rejectIfEnded(checkAuth({ discardOrphanLocalContacts: isRebound }));
  if (!isReady) return 'signedInWithoutRoles';

  markSignInComplete();
  // eslint-disable-next-line house/no-late-steps -- If the user had left the page, the session would have ended.
  openScreenAndCloseOthers(getPostLoginRoute(isSignUp, isRebound));
  hideToast(ACCOUNT_TOAST_OPTIONS.id);
  if (needsBackup) void uploadMomentsMissingInCloud(session.isSignedIn);
  // Open the message database of this user.
  appEvents.emit(EVENTS.DATABASE_REINIT);
  return 'signedIn';
}

/**
 * Signs the user in, and opens the first screen. `request` sends the user's code or token to the
 * server. Rejects if the sign-in fails; the caller shows the error. In all other cases, the toast
 * that says "Verifying…" is gone.
 */
export async function signIn(
  method: SignInMethod,
  request: () => Promise<SignInDetailsWithTokens>,
): Promise<SignInOutcome> {
  const attempt = beginSignInAttempt();
  try {
    const reply = await requestSignIn(request, attempt);
    const session = NewSession.begin(method, reply, attempt);
    const device = await switchDeviceToAccount(method, reply, session);
    return await finishSignIn(reply.isSignUp, device, session);
  } catch (error) {
    // Do not hide the toast: `cancelSignIn` has already hidden it, or a newer sign-in uses it.
    if (attempt.aborted) return 'cancelled';
    // The session has ended: either the server has refused to refresh its tokens, or the user has
    // signed out in another browser tab.
    if (error instanceof AbortedError) {
      const signOutCause = getSignOutCause();
      if (signOutCause) showSignInError(signOutCause);
      else hideToast(ACCOUNT_TOAST_OPTIONS.id);
      return 'cancelled';
    }
    logger.error(`${method}Login error:`, error);
    trackLoginFailed(method, error);
    throw error;
  }
}
