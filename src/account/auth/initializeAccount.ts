import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { toast } from '@/platform/toast';
import { openScreenAndCloseOthers } from '@/session';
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
  /**
   * Nothing to do: the user has already begun to sign in, and the sign-in also loads the account.
   */
  | { kind: 'nothing' };

/**
 * Restores the latest state of the session after a browser crash, and then decides how the app
 * starts. Browsers write changes to the disk with a delay, so a crash can undo the latest sign-in,
 * sign-out or token refresh.
 */
async function restoreSessionAndChooseAction(): Promise<AppStartAction> {
  // Check this before `restoreLostSession`. While that function runs, the user may begin a new
  // sign-in, which would be mistaken for an interrupted sign-in.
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

/**
 * Completes the sign-in with the tokens that are stored on this device. Never rejects: after a
 * failure, shows the error and resolves to "failed".
 */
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
 * Completes a sign-in that the server accepted before the app restarted. If this fails, shows the
 * error and stays on the sign-in screen.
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
  // The sign-in itself may have succeeded, even if the account's roles (AI characters) could not be
  // loaded. In that case, open the app, which loads the roles at its next start.
  const isSignedIn = hasCompletedSignIn() && getUserId() === unfinishedSignIn.reply.profile.uid;
  if (!isSignedIn) return;
  markSignInComplete();
  // eslint-disable-next-line house/no-late-steps -- The user cannot leave the sign-in screen meanwhile.
  openScreenAndCloseOthers('/(tabs)');
}
