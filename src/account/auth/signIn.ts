import { sensorTrack } from '@/core/analytics';
import { apiClient } from '@/core/api';
import { logger, reportError } from '@/core/diagnostics';
import { AbortedError, appEvents, EVENTS, getSessionSignal, throwIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { queryClient } from '@/core/query';
import { isSignupAtom, loginTypeAtom, STORAGE_KEYS, store, SyncStorage } from '@/core/state';
import { LoginType } from '@/model';
import { toast } from '@/platform/toast';
import { resumeContactMemorySync } from '@/roles';
import { clearSessionData, startOver } from '@/session';
import { getPostLoginRoute } from '../afterSignIn/getPostLoginRoute';
import { shouldAdoptLocalData } from '../afterSignIn/localProfile';
import { backUpMoments, restoreMoments } from '../afterSignIn/restoreMoments';
import { signUpAttribution } from '../afterSignIn/signUpAttribution';
import {
  getTascalRebindMigrationState,
  verifyPendingTascalRebindMigration,
} from '../rebind/rebindState';
import { beginRegistration } from '../register/registration';
import type { SignInMethod, SignInReply } from './authApi';
import { cancelDeletionAndSignIn } from './cancellation';
import { checkAuth } from './checkAuth';
import { API_ERROR_TOAST } from './failures';
import { beginSignIn, markSignInComplete } from './signInAttempt';
import { clearUnfinishedSignIn, storeUnfinishedSignIn } from './unfinishedSignIn';

const LOGIN_TYPES: Record<SignInMethod, LoginType> = {
  email: LoginType.EMAIL,
  mobile_phone_number: LoginType.PHONE,
  google: LoginType.GOOGLE,
  apple: LoginType.APPLE,
};

/**
 * The result of an attempt to sign in. Rejects after all other failures. - "cancelled": the user
 * has left the sign-in, or another sign-in or a sign-out has replaced it. - "incomplete": the user
 * is signed in, but the roles could not be loaded. The error was shown.
 */
export type SignInOutcome = 'signedIn' | 'cancelled' | 'incomplete';

/**
 * Joins this account with an account of the sibling app, if the user has requested that before this
 * sign-in. Resolves to whether the accounts were joined. Never rejects: an error is reported, and
 * the sign-in continues.
 */
async function joinSiblingAccount(method: SignInMethod): Promise<boolean> {
  if (method !== 'apple' && method !== 'mobile_phone_number') return false;
  try {
    const sourceUserId = await verifyPendingTascalRebindMigration();
    return !!sourceUserId;
  } catch (error) {
    reportError(error, { module: 'Auth', operation: 'autoVerifyTascalCode' });
    return false;
  }
}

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
 * Deletes the previous account's data from the device. Keeps the data if the same account signs in
 * again, or if the new account takes the data over.
 */
async function deletePreviousAccountData(uid: string, throwIfReplaced: () => void): Promise<void> {
  if (getUserId() === uid) return;
  const isAdopted = await shouldAdoptLocalData();
  throwIfReplaced();
  if (isAdopted) return;
  await clearSessionData({ force: true });
  queryClient.clear();
  throwIfReplaced();
}

/**
 * Makes the account the owner of the data on this device. Returns the signal of the new session.
 */
function beginSession(method: SignInMethod, uid: string): AbortSignal {
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, uid);
  store.set(loginTypeAtom, LOGIN_TYPES[method]);
  return getSessionSignal();
}

interface SignedInSession {
  /** Whether the device has moments that are not in the cloud yet. */
  needsBackup: boolean;
  /** Whether the account is still signed in. */
  isSignedIn: () => boolean;
}

/**
 * Stores the tokens, and restores the account's moments on this device. If the moments cannot be
 * restored or the attempt is cancelled, removes the tokens again: without its moments, the account
 * would later upload an empty backup. Rejects with AbortedError if another sign-in or a sign-out
 * has replaced this sign-in.
 */
async function startAccountSession(
  method: SignInMethod,
  reply: SignInReply,
  attempt: AbortSignal,
): Promise<SignedInSession> {
  const { isSignUp, givenName, tokens } = reply;
  const { uid } = reply.profile;
  tokens.store();
  const firstToken = apiClient.getToken();
  /** The signal of the new session. Undefined until the data of the previous account is deleted. */
  let session: AbortSignal | undefined;
  const isSignedIn = (): boolean => {
    const token = apiClient.getToken();
    if (!token) return false;
    if (!session) return token === firstToken;
    // Do not compare the token, which the API client may have refreshed.
    return !session.aborted && getUserId() === uid;
  };
  const throwIfReplaced = () => {
    if (attempt.aborted || !isSignedIn()) throw new AbortedError('Another session has taken over');
  };
  const takeTokensBack = () => {
    if (isSignedIn()) tokens.takeBack();
  };
  attempt.addEventListener('abort', takeTokensBack);

  try {
    // Store the progress, so that the next start continues this sign-in if the app closes now.
    storeUnfinishedSignIn({ method, reply });
    // Keep the result in `reply`. If the user tries the same code again, the app uses this object
    // again, and must not join the accounts a second time.
    reply.isRebound ??= await joinSiblingAccount(method);
    throwIfReplaced();
    storeUnfinishedSignIn({ method, reply });

    await deletePreviousAccountData(uid, throwIfReplaced);
    session = beginSession(method, uid);
    trackLoginSucceeded(method, isSignUp);

    const isNew = isSignUp && !reply.isRebound;
    if (isNew) beginRegistration(givenName);
    const needsBackup = await restoreMoments(uid, { isNew });
    throwIfReplaced();
    clearUnfinishedSignIn();
    return { needsBackup, isSignedIn };
  } catch (error) {
    // After an abort, `takeTokensBack` was already called, and a newer attempt may have stored the
    // same tokens again.
    if (!attempt.aborted) takeTokensBack();
    throw error;
  }
}

/**
 * Loads the account's profile and roles, and opens the first screen. Resolves to "incomplete" if
 * the roles cannot be loaded.
 */
async function finishSignIn(
  { isSignUp, isRebound = false }: SignInReply,
  { needsBackup, isSignedIn }: SignedInSession,
  attempt: AbortSignal,
): Promise<SignInOutcome> {
  const isReady = await checkAuth({ discardOrphanLocalContacts: isRebound });
  if (attempt.aborted || !isSignedIn()) throw new AbortedError('Another session has taken over');
  if (!isReady) return 'incomplete';

  resumeContactMemorySync('session-ending');
  const isJoinPending = getTascalRebindMigrationState() !== null;
  if (isRebound || !isJoinPending) resumeContactMemorySync('tascal-rebind');
  markSignInComplete();
  // eslint-disable-next-line house/no-late-steps -- If the user had left the page, the attempt would be aborted.
  startOver(getPostLoginRoute(isSignUp, isRebound));
  if (needsBackup) void backUpMoments(isSignedIn);
  appEvents.emit(EVENTS.DATABASE_REINIT);
  return 'signedIn';
}

/**
 * Signs the user in, and opens the first screen. `request` sends the user's code or token to the
 * server. Rejects if the sign-in fails; the caller shows the error.
 */
export async function signIn(
  method: SignInMethod,
  request: () => Promise<SignInReply>,
): Promise<SignInOutcome> {
  const attempt = beginSignIn();
  try {
    const reply = await request().catch((error: unknown) => {
      throwIfAborted(attempt);
      return cancelDeletionAndSignIn(error);
    });
    throwIfAborted(attempt);
    const account = await startAccountSession(method, reply, attempt);
    return await finishSignIn(reply, account, attempt);
  } catch (error) {
    if (attempt.aborted) return 'cancelled';
    if (error instanceof AbortedError) {
      // Remove the toast that says "Verifying…". If the attempt itself was aborted, a newer attempt
      // already uses this toast.
      toast.dismiss(API_ERROR_TOAST.id);
      return 'cancelled';
    }
    logger.error(`${method}Login error:`, error);
    trackLoginFailed(method, error);
    throw error;
  }
}
