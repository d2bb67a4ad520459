import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { toast } from '@/platform/toast';
import { startOver } from '@/session';
import { openSignInScreen } from '../sign-in/openSignInScreen';
import { checkAuth } from './checkAuth';
import { API_ERROR_TOAST, showSignInError } from './failures';
import { restoreLostSession } from './restoreLostSession';
import { signIn } from './signIn';
import { isSigningIn, markSignInComplete } from './signInAttempt';
import { SignInTokens } from './signInTokens';
import { getUnfinishedSignIn, hasCompletedSignIn, type UnfinishedSignIn } from './unfinishedSignIn';

/**
 * Checks the session when the app starts. Loads the account's data, or continues a sign-in that was
 * interrupted because the app was closed or the browser has crashed. Shows all errors to the user.
 * Rejects only if the storage of the device fails.
 */
export async function initializeAccount(): Promise<void> {
  // Check this before the first `await`, because the user may begin to sign in while this function
  // runs.
  const wasInterrupted = !isSigningIn() && getUnfinishedSignIn() !== null;
  const isSignInRestored = await restoreLostSession();
  const unfinishedSignIn = getUnfinishedSignIn();
  if (!unfinishedSignIn) {
    await checkAuth({ skipMigrate: true });
    return;
  }
  // Continue only sign-ins from before the app started. A newer sign-in is still running.
  const isFromEarlierStart = wasInterrupted || isSignInRestored;
  if (isFromEarlierStart) await continueSignIn(unfinishedSignIn);
}

/** Opens the app if this account is signed in and its moments are restored. */
function openAppIfSignedIn(uid: string): void {
  if (!hasCompletedSignIn() || getUserId() !== uid) return;
  markSignInComplete();
  startOver('/(tabs)');
}

/**
 * Runs the steps of a sign-in that follow after the server has accepted the user. If the user's
 * moments cannot be restored, shows the error, and leaves the sign-in screen open. If only a later
 * step fails, shows the error and opens the app.
 */
async function continueSignIn({ method, reply }: UnfinishedSignIn): Promise<void> {
  openSignInScreen();
  // The restart of the app has cleared the fields of the sign-in screen, such as the e-mail
  // address. Show that the app is busy, so that the user does not fill them in again.
  toast.loading(i18n.t('验证中...'), API_ERROR_TOAST);
  const getReply = async () => ({ ...reply, tokens: SignInTokens.stored() });
  try {
    const outcome = await signIn(method, getReply);
    if (outcome === 'signedIn') {
      toast.dismiss(API_ERROR_TOAST.id);
      return;
    }
  } catch (error) {
    showSignInError(error);
  }
  // If the moments could not be restored, `signIn` has removed the tokens, so the user must sign in
  // again. If only a later step has failed, the next start of the app loads the missing data, such
  // as the roles.
  // eslint-disable-next-line house/no-late-steps -- The user cannot leave the sign-in screen meanwhile.
  openAppIfSignedIn(reply.profile.uid);
}
