import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { toast } from '@/platform/toast';
import { openAsOnlyScreen } from '@/session';
import { openSignInScreen } from '../sign-in/openSignInScreen';
import { checkAuth } from './checkAuth';
import { API_ERROR_TOAST, showSignInError } from './failures';
import { restoreLostSession } from './restoreLostSession';
import { signIn, type SignInOutcome } from './signIn';
import { isSigningIn, markSignInComplete } from './signInAttempt';
import { SignInTokens } from './signInTokens';
import { getUnfinishedSignIn, hasCompletedSignIn, type UnfinishedSignIn } from './unfinishedSignIn';

/** The next step after the app has started and read the stored session. */
type AppStartAction =
  | { kind: 'loadAccount' }
  | { kind: 'continueSignIn'; unfinishedSignIn: UnfinishedSignIn }
  /** The user has begun to sign in since the app started. That sign-in also loads the account. */
  | { kind: 'nothing' };

/** Repeats what a browser crash has undone, and then decides how to continue. */
async function restoreSessionAndChooseAction(): Promise<AppStartAction> {
  // Check this before the first `await`, because the user may begin to sign in while this function
  // runs.
  const wasInterrupted = !isSigningIn() && getUnfinishedSignIn() !== null;
  const isSignInRestored = await restoreLostSession();
  const unfinishedSignIn = getUnfinishedSignIn();
  if (!unfinishedSignIn) return { kind: 'loadAccount' };
  const mustContinue = wasInterrupted || isSignInRestored;
  return mustContinue ? { kind: 'continueSignIn', unfinishedSignIn } : { kind: 'nothing' };
}

/**
 * Opens the stored session when the app starts. Loads the account's data, or continues a sign-in
 * that was interrupted because the app was closed or the browser has crashed. Shows all errors to
 * the user. Rejects only if the storage of the device fails.
 */
export async function initializeAccount(): Promise<void> {
  const action = await restoreSessionAndChooseAction();
  if (action.kind === 'loadAccount') await checkAuth({ skipMigrate: true });
  if (action.kind === 'continueSignIn') await continueSignIn(action.unfinishedSignIn);
}

/** Runs the sign-in with the tokens on this device. Shows an error. Never rejects. */
async function signInWithStoredTokens({
  method,
  reply,
}: UnfinishedSignIn): Promise<SignInOutcome | 'failed'> {
  const getReply = async () => ({ ...reply, tokens: SignInTokens.createStored() });
  try {
    return await signIn(method, getReply);
  } catch (error) {
    showSignInError(error);
    return 'failed';
  }
}

/**
 * Continues a sign-in after the server has accepted the code or token. If the user's moments (posts)
 * cannot be restored, shows the error, and leaves the sign-in screen open.
 */
async function continueSignIn(unfinishedSignIn: UnfinishedSignIn): Promise<void> {
  openSignInScreen();
  // The restart of the app has cleared the fields of the sign-in screen, such as the e-mail
  // address. Show that the app is busy, so that the user does not fill them in again.
  toast.loading(i18n.t('验证中...'), API_ERROR_TOAST);
  const outcome = await signInWithStoredTokens(unfinishedSignIn);
  if (outcome === 'signedIn') {
    toast.dismiss(API_ERROR_TOAST.id);
    return;
  }
  // The account may be signed in nevertheless: if only its roles (AI characters) could not be
  // loaded, or if another tab has signed in with the same account. In that case, open the app, which
  // loads the roles at its next start.
  const isSignedIn = hasCompletedSignIn() && getUserId() === unfinishedSignIn.reply.profile.uid;
  if (!isSignedIn) return;
  markSignInComplete();
  // eslint-disable-next-line house/no-late-steps -- The user cannot leave the sign-in screen meanwhile.
  openAsOnlyScreen('/(tabs)');
}
