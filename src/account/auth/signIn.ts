import { checkIsLoggedIn } from '@/core/api/storedTokens';
import { logger } from '@/core/diagnostics';
import { AbortedError, appEvents, EVENTS, throwIfAborted } from '@/core/events';
import { toast } from '@/platform/toast';
import { resumeContactMemorySync } from '@/roles';
import { openScreenAndCloseOthers } from '@/session';
import { getPostLoginRoute } from '../afterSignIn/getPostLoginRoute';
import { restoreMoments, uploadMomentsMissingInCloud } from '../afterSignIn/restoreMoments';
import { linkSiblingAppAccountOncePerSignIn } from '../rebind/linkSiblingAppAccount';
import { getTascalRebindMigrationState } from '../rebind/rebindState';
import { beginRegistration } from '../register/registration';
import type { SignInDetailsWithTokens, SignInMethod } from './authApi';
import { cancelAccountDeletionAndSignIn, getTokenToCancelAccountDeletion } from './cancelDeletion';
import { checkAuth } from './checkAuth';
import { API_ERROR_TOAST } from './failures';
import { SignInTransaction } from './signInTransaction';
import { beginSignInAttempt } from './signInAttempt';
import { trackLoginFailed, trackLoginSucceeded } from './trackLogin';
import { clearUnfinishedSignIn, storeUnfinishedSignIn } from './unfinishedSignIn';

/*
 * A sign-in has four steps. `signIn`, at the end of this file, runs them in this order:
 * 1. `requestSignIn` sends the user's code or token to the server.
 * 2. `SignInTransaction.begin` stores the tokens from the response. The account is now signed in.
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

/** The result of replacing the previous account's data on this device. */
interface AccountSwitchResult {
  /** Whether the account was linked to the user's account in Tascal, the sibling app. */
  isRebound: boolean;
  /** Whether the device has moments that are not in the cloud yet. */
  needsBackup: boolean;
}

/**
 * Deletes the previous account's data from this device, and restores the moments (posts) of the new
 * account. If a step fails or the session ends, signs the new account out again and rejects.
 */
async function switchDeviceToAccount(
  method: SignInMethod,
  reply: SignInDetailsWithTokens,
  session: SignInTransaction,
): Promise<AccountSwitchResult> {
  const { isSignUp, givenName, profile } = reply;
  try {
    // If the app closes during the next steps, its next start continues the sign-in with this data.
    storeUnfinishedSignIn({ method, reply });
    const isRebound = await session.rejectIfEnded(
      linkSiblingAppAccountOncePerSignIn(method, reply),
    );
    // Store whether the accounts were linked. If the app closes now, its next start continues the
    // sign-in and needs this result, because the server links the accounts only once.
    storeUnfinishedSignIn({ method, reply: { ...reply, isRebound } });

    await session.takeOverDevice();
    trackLoginSucceeded(method, isSignUp);

    const isNew = isSignUp && !isRebound;
    if (isNew) beginRegistration(givenName);
    const { needsBackup } = await session.rejectIfEnded(restoreMoments(profile.uid, { isNew }));
    clearUnfinishedSignIn();
    return { isRebound, needsBackup };
  } catch (error) {
    // Sign the user out again. The account's moments (posts in the feed) may not be restored yet,
    // and the app would later upload a backup without them.
    session.undo();
    throw error;
  }
}

/**
 * Loads the account's profile and roles, and opens the first screen. If the roles cannot be loaded,
 * opens no screen and resolves to "signedInWithoutRoles".
 */
async function finishSignIn(
  isSignUp: boolean,
  { isRebound, needsBackup }: AccountSwitchResult,
  session: SignInTransaction,
): Promise<'signedIn' | 'signedInWithoutRoles'> {
  const isReady = await session.rejectIfEnded(checkAuth({ discardOrphanLocalContacts: isRebound }));
  if (!isReady) return 'signedInWithoutRoles';

  resumeContactMemorySync('session-ending');
  const isLinkPending = getTascalRebindMigrationState() !== null;
  if (isRebound || !isLinkPending) resumeContactMemorySync('tascal-rebind');
  session.complete();
  // eslint-disable-next-line house/no-late-steps -- If the user had left the page, the session would have ended.
  openScreenAndCloseOthers(getPostLoginRoute(isSignUp, isRebound));
  if (needsBackup) void uploadMomentsMissingInCloud(session.isSignedIn);
  appEvents.emit(EVENTS.DATABASE_REINIT);
  return 'signedIn';
}

/**
 * Signs the user in, and opens the first screen. `request` sends the user's code or token to the
 * server. Rejects if the sign-in fails; the caller shows the error.
 */
export async function signIn(
  method: SignInMethod,
  request: () => Promise<SignInDetailsWithTokens>,
): Promise<SignInOutcome> {
  const attempt = beginSignInAttempt();
  try {
    const reply = await requestSignIn(request, attempt);
    throwIfAborted(attempt);
    // Store the sign-in before its tokens. If the app closed after storing only the tokens, its next
    // start would open this account with the previous account's data. If tokens of another session
    // are still stored, do not store the sign-in yet, because it would be continued with them.
    if (!checkIsLoggedIn()) storeUnfinishedSignIn({ method, reply });
    const session = SignInTransaction.begin(reply, attempt);
    const device = await switchDeviceToAccount(method, reply, session);
    return await finishSignIn(reply.isSignUp, device, session);
  } catch (error) {
    const isCancelled = attempt.aborted || error instanceof AbortedError;
    if (!isCancelled) {
      logger.error(`${method}Login error:`, error);
      trackLoginFailed(method, error);
      throw error;
    }
    // Remove the toast that says "Verifying…". If a newer sign-in has aborted this one, keep the
    // toast, because the newer sign-in uses it, too.
    if (!attempt.aborted) toast.dismiss(API_ERROR_TOAST.id);
    return 'cancelled';
  }
}
