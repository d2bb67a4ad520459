import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { toast } from '@/platform/toast';
import { startOver } from '@/session';
import { openSignInScreen } from '../sign-in/openSignInScreen';
import { SignInTokens } from './authApi';
import { checkAuth } from './checkAuth';
import { API_ERROR_TOAST, showSignInError } from './failures';
import { restoreLostSession } from './restoreLostSession';
import { signIn } from './signIn';
import { isSigningIn, markSignInComplete } from './signInAttempt';
import { getUnfinishedSignIn, hasCompletedSignIn, type UnfinishedSignIn } from './unfinishedSignIn';

/**
 * Checks the session when the app starts. Loads the account's data, or continues a sign-in that was
 * interrupted because the app was closed or the browser has crashed. Shows all errors to the user.
 * Rejects only if the storage of the device fails.
 */
export async function initializeAccount(): Promise<void> {
  // Check this before the first `await`: the user may begin to sign in while this function runs.
  const wasSignInInterrupted = !isSigningIn() && getUnfinishedSignIn() !== null;
  const isSignInRestored = await restoreLostSession();
  const unfinishedSignIn = getUnfinishedSignIn();
  if (!unfinishedSignIn) {
    await checkAuth({ skipMigrate: true });
    return;
  }
  // Whether the sign-in was begun before this start of the app. If not, the user has begun it since
  // then, and it is still running.
  const isFromEarlierStart = wasSignInInterrupted || isSignInRestored;
  if (isFromEarlierStart) await continueSignIn(unfinishedSignIn);
}

/**
 * Runs the steps of a sign-in that follow after the server has accepted the user. If the user's
 * moments cannot be restored, shows the error, and leaves the sign-in screen open. If only a later
 * step fails, shows the error and opens the app.
 */
async function continueSignIn({ method, reply }: UnfinishedSignIn): Promise<void> {
  openSignInScreen();
  // The restart has cleared the fields of the sign-in screen, such as the email address. Show that
  // the app is busy, so that the user does not fill them in again.
  toast.loading(i18n.t('验证中...'), API_ERROR_TOAST);
  // `SignInTokens` needs no function that stores the tokens, because they are stored already.
  const getReply = async () => ({ ...reply, tokens: new SignInTokens() });
  const outcome = await signIn(method, getReply).catch(showSignInError);
  if (outcome === 'signedIn') {
    toast.dismiss(API_ERROR_TOAST.id);
    return;
  }
  // If only later steps have failed, open the app. The next start loads the missing data, such as
  // the roles.
  const areMomentsRestored = hasCompletedSignIn() && getUserId() === reply.profile.uid;
  if (areMomentsRestored) {
    markSignInComplete();
    // eslint-disable-next-line house/no-late-steps -- The user cannot leave the sign-in screen meanwhile.
    startOver('/(tabs)');
  }
}
