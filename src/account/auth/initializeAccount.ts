import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { toast } from '@/platform/toast';
import { openAsOnlyScreen } from '@/session';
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
  // Continue only a sign-in that began before this start of the app. A newer sign-in is still
  // running, so do not run it twice.
  const isFromEarlierStart = wasInterrupted || isSignInRestored;
  if (isFromEarlierStart) await continueSignIn(unfinishedSignIn);
}

/** Opens the app if this account is signed in and its moments (posts) are restored. */
function openAppIfSignedIn(uid: string): void {
  if (!hasCompletedSignIn() || getUserId() !== uid) return;
  markSignInComplete();
  openAsOnlyScreen('/(tabs)');
}

/**
 * Continues a sign-in after the server has accepted the code or token. If the user's moments cannot
 * be restored, shows the error, and leaves the sign-in screen open. If only a later step fails,
 * shows the error and opens the app.
 */
async function continueSignIn({ method, reply }: UnfinishedSignIn): Promise<void> {
  openSignInScreen();
  // The restart of the app has cleared the fields of the sign-in screen, such as the e-mail
  // address. Show that the app is busy, so that the user does not fill them in again.
  toast.loading(i18n.t('验证中...'), API_ERROR_TOAST);
  const getReply = async () => ({ ...reply, tokens: SignInTokens.createStored() });
  try {
    const outcome = await signIn(method, getReply);
    if (outcome === 'signedIn') {
      toast.dismiss(API_ERROR_TOAST.id);
      return;
    }
  } catch (error) {
    showSignInError(error);
  }
  // If the moments could not be restored, `signIn` has removed the tokens, so the sign-in screen
  // stays open. If only a later step has failed, such as loading the roles (AI characters), open
  // the app: it loads the missing data at its next start.
  // eslint-disable-next-line house/no-late-steps -- The user cannot leave the sign-in screen meanwhile.
  openAppIfSignedIn(reply.profile.uid);
}
