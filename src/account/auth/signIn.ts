import { sensorTrack } from '@/core/analytics';
import { apiClient } from '@/core/api';
import { logger, reportError } from '@/core/diagnostics';
import { AbortedError, appEvents, EVENTS, getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { queryClient } from '@/core/query';
import { isSignupAtom, loginTypeAtom, STORAGE_KEYS, store, SyncStorage } from '@/core/state';
import { LoginType } from '@/model';
import { toast } from '@/platform/toast';
import { resumeContactMemorySync } from '@/roles';
import { clearSessionData, startOver } from '@/session';
import { getPostLoginRoute } from '../afterSignIn/getPostLoginRoute';
import { takesOverLocalProfile } from '../afterSignIn/localProfile';
import { backUpMoments, restoreMoments } from '../afterSignIn/restoreMoments';
import { signUpAttribution } from '../afterSignIn/signUpAttribution';
import {
  getTascalRebindMigrationState,
  verifyPendingTascalRebindMigration,
} from '../rebind/rebindState';
import { beginRegistration } from '../register/registration';
import { setSessionAside } from './acceptedCode';
import type { SignInMethod, SignInReply } from './authApi';
import { abortCancellation } from './cancellation';
import { checkAuth } from './checkAuth';
import { API_TOAST } from './failures';
import { beginSignIn, completeSignIn, isGivenUp, type SignInAttempt } from './signInAttempt';
import { forgetUnfinishedSignIn, noteUnfinishedSignIn } from './unfinishedSignIn';

const LOGIN_TYPES: Record<SignInMethod, LoginType> = {
  email: LoginType.EMAIL,
  mobile_phone_number: LoginType.PHONE,
  google: LoginType.GOOGLE,
  apple: LoginType.APPLE,
};

/** Joins a waiting account of the sibling app; a failure leaves it waiting. */
async function verifyRebind(method: SignInMethod): Promise<boolean> {
  if (method !== 'apple' && method !== 'mobile_phone_number') return false;
  try {
    return !!(await verifyPendingTascalRebindMigration());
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

/** Makes the device the account's own. False when another sign-in or a sign-out came between. */
async function takeOver(
  method: SignInMethod,
  uid: string,
  holdsToken: () => boolean,
): Promise<boolean> {
  if (holdsToken() && getUserId() !== uid && !(await takesOverLocalProfile())) {
    await clearSessionData({ force: true });
    queryClient.clear();
  }
  if (!holdsToken()) return false;
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, uid);
  store.set(loginTypeAtom, LOGIN_TYPES[method]);
  return true;
}

/** Another sign-in or a sign-out came between, or the user has gone back. */
function giveWay(attempt: SignInAttempt): false {
  if (!isGivenUp(attempt)) toast.dismiss(API_TOAST.id);
  return false;
}

/** Everything between the backend's yes and the first screen. */
async function enter(
  method: SignInMethod,
  reply: SignInReply,
  attempt: SignInAttempt,
): Promise<boolean> {
  const { isSignUp, profile } = reply;
  const { uid } = profile;
  reply.storeTokens?.();
  delete reply.storeTokens;
  const token = apiClient.getToken();
  const holdsToken = () => !!token && apiClient.getToken() === token;
  /** Whoever comes this far is signed in at the next start, so a failure must undo that. */
  const orSetAside = async <T>(step: Promise<T>, isOurs: () => boolean): Promise<T> => {
    try {
      return await step;
    } catch (error) {
      if (isOurs()) setSessionAside(reply);
      throw error;
    }
  };

  // Whenever the app ends from here on, the next start goes on.
  noteUnfinishedSignIn({ method, reply });
  attempt.undo = () => holdsToken() && setSessionAside(reply);
  const isRebound = reply.isRebound ?? (await verifyRebind(method));
  if (!holdsToken()) return giveWay(attempt);
  reply.isRebound = isRebound;
  noteUnfinishedSignIn({ method, reply });
  if (!(await orSetAside(takeOver(method, uid, holdsToken), holdsToken))) return giveWay(attempt);
  trackLoginSucceeded(method, isSignUp);

  const signal = getSessionSignal();
  const isSameAccount = () => !!apiClient.getToken() && !signal.aborted && getUserId() === uid;
  attempt.undo = () => isSameAccount() && setSessionAside(reply);

  const isNew = isSignUp && !isRebound;
  if (isNew) beginRegistration(reply.givenName);
  const needsBackup = await orSetAside(restoreMoments(uid, { isNew }), isSameAccount);
  if (!isSameAccount()) return giveWay(attempt);
  forgetUnfinishedSignIn();
  const isReady = await checkAuth({ discardOrphanLocalContacts: isRebound });
  if (!isSameAccount()) return giveWay(attempt);
  if (!isReady) return false;

  resumeContactMemorySync('session-ending');
  if (isRebound || !getTascalRebindMigrationState()) resumeContactMemorySync('tascal-rebind');
  completeSignIn();
  // eslint-disable-next-line house/no-late-steps -- isSameAccount() has asked: who goes back gives the sign-in up.
  startOver(getPostLoginRoute(isSignUp, isRebound));
  if (needsBackup) void backUpMoments(isSameAccount);
  appEvents.emit(EVENTS.DATABASE_REINIT);
  return true;
}

/**
 * Signs in with what the request proves, and shows the first screen. The answer is false when the
 * way in broke off after the account was accepted, and the user has read why; or when the user has
 * given it up.
 */
export async function signIn(
  method: SignInMethod,
  request: () => Promise<SignInReply>,
): Promise<boolean> {
  const attempt = beginSignIn();
  try {
    const reply = await request().catch((error: unknown) => {
      if (isGivenUp(attempt)) throw error;
      return abortCancellation(error);
    });
    return !isGivenUp(attempt) && (await enter(method, reply, attempt));
  } catch (error) {
    if (isGivenUp(attempt) || error instanceof AbortedError) return giveWay(attempt);
    logger.error(`${method}Login error:`, error);
    trackLoginFailed(method, error);
    throw error;
  }
}
