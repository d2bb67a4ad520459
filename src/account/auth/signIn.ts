import { sensorTrack } from '@/core/analytics';
import { logger, reportError } from '@/core/diagnostics';
import { AbortedError, appEvents, EVENTS, throwIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { queryClient } from '@/core/query';
import { isSignupAtom, loginTypeAtom, store } from '@/core/state';
import { LoginType } from '@/model';
import { toast } from '@/platform/toast';
import { resumeContactMemorySync } from '@/roles';
import { clearSessionData, openAsOnlyScreen } from '@/session';
import { getPostLoginRoute } from '../afterSignIn/getPostLoginRoute';
import { shouldKeepLocalData } from '../afterSignIn/localProfile';
import { backUpMoments, restoreMoments } from '../afterSignIn/restoreMoments';
import { signUpAttribution } from '../afterSignIn/signUpAttribution';
import {
  getTascalRebindMigrationState,
  verifyPendingTascalRebindMigration,
} from '../rebind/rebindState';
import { beginRegistration } from '../register/registration';
import { cancelDeletionAndSignIn, getCancelDeletionToken } from './accountDeletion';
import type { AcceptedSignIn, SignInMethod } from './authApi';
import { checkAuth } from './checkAuth';
import { API_ERROR_TOAST } from './failures';
import { NewSession } from './newSession';
import { beginSignIn, markSignInComplete } from './signInAttempt';
import { clearUnfinishedSignIn, storeUnfinishedSignIn } from './unfinishedSignIn';

const LOGIN_TYPES: Record<SignInMethod, LoginType> = {
  email: LoginType.EMAIL,
  mobile_phone_number: LoginType.PHONE,
  google: LoginType.GOOGLE,
  apple: LoginType.APPLE,
};

/** How a sign-in ended. If a sign-in fails, `signIn` rejects instead. */
export type SignInOutcome =
  | 'signedIn'
  /**
   * The user has left the sign-in page, or another sign-in or a sign-out has ended this sign-in.
   */
  | 'cancelled'
  /**
   * The user is signed in, but the roles (AI characters) could not be loaded. The error was shown.
   */
  | 'incomplete';

function trackLoginSucceeded(method: SignInMethod, isSignUp: boolean): void {
  store.set(isSignupAtom, isSignUp);
  if (isSignUp) signUpAttribution.signUp();
  const event = isSignUp ? 'account_register' : 'account_login';
  sensorTrack.track(event, { content_info: { source: method } });
}

function trackLoginFailed(method: SignInMethod, error: unknown): void {
  const content =
    error instanceof Error ? error.message : i18n.t('{{source}}登录失败', { source: method });
  sensorTrack.track('account_login_failed', { content_info: { content, source: method } });
}

/**
 * Joins this account with an account of the sibling app, if this was prepared before the sign-in.
 * Resolves to whether the accounts were joined. Never rejects: errors are reported, and the sign-in
 * continues.
 */
async function joinSiblingAppAccount(method: SignInMethod): Promise<boolean> {
  if (method !== 'apple' && method !== 'mobile_phone_number') return false;
  try {
    const sourceUserId = await verifyPendingTascalRebindMigration();
    return !!sourceUserId;
  } catch (error) {
    reportError(error, { module: 'Auth', operation: 'autoVerifyTascalCode' });
    return false;
  }
}

/**
 * Joins the accounts only once for each sign-in, because the server accepts the joining code only
 * once. Stores the result in `reply`, which is reused if the user repeats the sign-in with the same
 * code after a failure.
 */
async function joinSiblingAppAccountOnce(
  method: SignInMethod,
  reply: AcceptedSignIn,
  session: NewSession,
): Promise<void> {
  reply.isRebound ??= await joinSiblingAppAccount(method);
  session.throwIfEnded();
  // Store the result on the device as well, because the app may close before the sign-in is
  // complete.
  storeUnfinishedSignIn({ method, reply });
}

/**
 * Deletes the previous account's data from the device. Keeps the data if the same account signs in
 * again, or if the data is from before the app had accounts.
 */
async function deletePreviousAccountData(uid: string, session: NewSession): Promise<void> {
  if (getUserId() === uid) return;
  const isKept = await shouldKeepLocalData();
  session.throwIfEnded();
  if (isKept) return;
  await clearSessionData({ force: true });
  queryClient.clear();
  session.throwIfEnded();
}

/**
 * Prepares the device for the account: deletes the previous account's data, and restores the
 * account's moments (posts). Resolves to whether the device has moments that are not in the cloud
 * yet. Rejects with AbortedError if the session ends in the meantime.
 */
async function prepareDeviceForAccount(
  method: SignInMethod,
  reply: AcceptedSignIn,
  session: NewSession,
): Promise<boolean> {
  const { isSignUp, givenName } = reply;
  const { uid } = reply.profile;
  // Store the sign-in, so that the next start of the app can continue it if the app closes now.
  storeUnfinishedSignIn({ method, reply });
  await joinSiblingAppAccountOnce(method, reply, session);

  await deletePreviousAccountData(uid, session);
  session.takeOverDevice();
  store.set(loginTypeAtom, LOGIN_TYPES[method]);
  trackLoginSucceeded(method, isSignUp);

  const isNew = isSignUp && !reply.isRebound;
  if (isNew) beginRegistration(givenName);
  const { needsBackup } = await restoreMoments(uid, { isNew });
  session.throwIfEnded();
  clearUnfinishedSignIn();
  return needsBackup;
}

/**
 * Loads the account's profile and roles, and opens the first screen. Resolves to "incomplete" if
 * the roles cannot be loaded.
 */
async function finishSignIn(
  { isSignUp, isRebound = false }: AcceptedSignIn,
  session: NewSession,
  needsBackup: boolean,
): Promise<'signedIn' | 'incomplete'> {
  const isReady = await checkAuth({ discardOrphanLocalContacts: isRebound });
  session.throwIfEnded();
  if (!isReady) return 'incomplete';

  resumeContactMemorySync('session-ending');
  const isJoinPending = getTascalRebindMigrationState() !== null;
  if (isRebound || !isJoinPending) resumeContactMemorySync('tascal-rebind');
  markSignInComplete();
  // eslint-disable-next-line house/no-late-steps -- If the user had left the page, the session would have ended.
  openAsOnlyScreen(getPostLoginRoute(isSignUp, isRebound));
  if (needsBackup) void backUpMoments(session.isSignedIn);
  appEvents.emit(EVENTS.DATABASE_REINIT);
  return 'signedIn';
}

/** Runs all steps of a sign-in that follow after the server has accepted the code or token. */
async function beginSession(
  method: SignInMethod,
  reply: AcceptedSignIn,
  attempt: AbortSignal,
): Promise<SignInOutcome> {
  const { tokens, profile } = reply;
  tokens.store();
  const session = new NewSession(profile.uid, attempt);
  const takeTokensBack = () => {
    if (session.isSignedIn()) tokens.removeFromStorage();
  };
  // If the user cancels the sign-in, for example by leaving the page, sign the user out again. This
  // is possible until `markSignInComplete` is called.
  attempt.addEventListener('abort', takeTokensBack);

  let needsBackup = false;
  try {
    needsBackup = await prepareDeviceForAccount(method, reply, session);
  } catch (error) {
    // Without the restored moments, the app would later upload an empty backup, so sign the user
    // out again. After an abort, this has already happened, and a newer sign-in may have stored the
    // same tokens.
    if (!attempt.aborted) takeTokensBack();
    throw error;
  }
  return finishSignIn(reply, session, needsBackup);
}

/**
 * Sends the sign-in request. If the account is scheduled for deletion, sends a second request,
 * which cancels the deletion and signs the user in.
 */
async function requestSignIn(
  request: () => Promise<AcceptedSignIn>,
  attempt: AbortSignal,
): Promise<AcceptedSignIn> {
  try {
    return await request();
  } catch (error) {
    throwIfAborted(attempt);
    const cancelToken = getCancelDeletionToken(error);
    if (!cancelToken) throw error;
    return cancelDeletionAndSignIn(cancelToken);
  }
}

/**
 * Signs the user in, and opens the first screen. `request` sends the user's code or token to the
 * server. Rejects if the sign-in fails; the caller shows the error.
 */
export async function signIn(
  method: SignInMethod,
  request: () => Promise<AcceptedSignIn>,
): Promise<SignInOutcome> {
  const attempt = beginSignIn();
  try {
    const reply = await requestSignIn(request, attempt);
    throwIfAborted(attempt);
    return await beginSession(method, reply, attempt);
  } catch (error) {
    if (attempt.aborted) return 'cancelled';
    if (error instanceof AbortedError) {
      // The session has ended, so remove the toast that says "Verifying…". If a newer sign-in has
      // aborted this one, the newer sign-in uses the toast, so the code above does not remove it.
      toast.dismiss(API_ERROR_TOAST.id);
      return 'cancelled';
    }
    logger.error(`${method}Login error:`, error);
    trackLoginFailed(method, error);
    throw error;
  }
}
