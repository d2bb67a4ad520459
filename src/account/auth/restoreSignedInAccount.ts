import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { openScreenAndCloseOthers } from '@/session';
import { openSignInScreen } from '../sign-in/openSignInScreen';
import { checkAuth } from './checkAuth';
import { ACCOUNT_TOAST_OPTIONS, showSignInError } from './failures';
import { restoreLostSession } from './restoreLostSession';
import { signIn, type SignInOutcome } from './signIn';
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
 * Shows the sign-in screen, and completes a sign-in that the server accepted before the app
 * restarted. Then opens the next screen, or shows the error and stays on the sign-in screen.
 */
async function continueSignIn(unfinishedSignIn: UnfinishedSignIn): Promise<void> {
  openSignInScreen();
  // The restart of the app has cleared the fields of the sign-in screen, such as the e-mail
  // address. Show that the app is busy, so that the user does not fill them in again.
  toast.loading(i18n.t('验证中...'), ACCOUNT_TOAST_OPTIONS);
  const outcome = await signInWithStoredTokens(unfinishedSignIn);
  switch (outcome) {
    case 'signedIn':
      // `signIn` has already opened the first screen.
      toast.dismiss(ACCOUNT_TOAST_OPTIONS.id);
      return;
    case 'signedInWithoutRoles':
      // The roles (AI characters) could not be loaded. Open the main screen anyway, because the app
      // loads them at its next start. Do not dismiss the toast, because it now shows the error.
      markSignInComplete();
      // eslint-disable-next-line house/no-late-steps -- The user cannot leave the sign-in screen meanwhile.
      openScreenAndCloseOthers('/(tabs)');
      return;
    case 'cancelled':
      // Do not dismiss the loading toast: it is already gone, or a newer sign-in uses it.
      return;
    case 'failed':
      // The error toast has replaced the loading toast, so there is no toast to dismiss.
      return;
  }
}
