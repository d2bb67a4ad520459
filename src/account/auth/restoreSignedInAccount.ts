import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { openScreenAndCloseOthers } from '@/session';
import { openSignInScreen } from '../sign-in/openSignInScreen';
import { checkAuth } from './checkAuth';
import { ACCOUNT_TOAST_OPTIONS, showSignInError } from './failures';
import { restoreLostSession } from './restoreLostSession';
import { signIn } from './signIn';
import { isSigningIn, markSignInComplete } from './signInAttempt';
import { SignInTokens } from './signInTokens';
import { getUnfinishedSignIn, type UnfinishedSignIn } from './unfinishedSignIn';

/**
 * Restores the stored session when the app starts, or continues an interrupted sign-in. Shows
 * errors to the user, and rejects only if the storage of the device fails.
 */
export async function restoreSignedInAccount(): Promise<void> {
  await restoreLostSession();
  const unfinishedSignIn = getUnfinishedSignIn();
  if (!unfinishedSignIn) {
    await checkAuth({ skipMigrate: true });
    return;
  }
  // If the user has begun a sign-in since the app started, that sign-in continues by itself.
  if (!isSigningIn()) await continueSignIn(unfinishedSignIn);
}

/**
 * Shows the sign-in screen, and completes a sign-in that the server accepted before the app
 * restarted. Then opens the next screen, or shows the error and stays on the sign-in screen.
 */
async function continueSignIn({ method, reply }: UnfinishedSignIn): Promise<void> {
  openSignInScreen();
  // The restart of the app has cleared the fields of the sign-in screen, such as the e-mail
  // address. Show that the app is busy, so that the user does not fill them in again.
  toast.loading(i18n.t('验证中...'), ACCOUNT_TOAST_OPTIONS);
  // Use the tokens that the app stored before it restarted.
  const tokens = SignInTokens.createStored();
  try {
    const outcome = await signIn(method, async () => ({ ...reply, tokens }));
    // Otherwise, `signIn` has opened the first screen, or the sign-in was cancelled.
    if (outcome !== 'signedInWithoutRoles') return;
    // Open the main screen anyway, because the app loads the roles (AI characters) at its next start.
    markSignInComplete();
    // eslint-disable-next-line house/no-late-steps -- The user cannot leave the sign-in screen meanwhile.
    openScreenAndCloseOthers('/(tabs)');
  } catch (error) {
    showSignInError(error);
  }
}
