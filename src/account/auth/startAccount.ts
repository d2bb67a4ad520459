import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { toast } from '@/platform/toast';
import { startOver } from '@/session';
import { showSignIn } from '../sign-in/showSignIn';
import { SignInTokens } from './authApi';
import { checkAuth } from './checkAuth';
import { API_ERROR_TOAST, showFailure } from './failures';
import { restoreLostSession } from './restoreLostSession';
import { signIn } from './signIn';
import { completeSignIn, isSigningIn } from './signInAttempt';
import { getUnfinishedSignIn, hasCompletedSignIn } from './unfinishedSignIn';

/**
 * Checks the session when the app starts. If the app was closed during a sign-in, or a crash has
 * undone one, continues that sign-in.
 */
export async function startAccount(): Promise<void> {
  // A fast user may have begun to sign in before this function runs.
  const wasInterrupted = !isSigningIn() && getUnfinishedSignIn() !== null;
  const isRestored = await restoreLostSession();
  const unfinished = getUnfinishedSignIn();
  if (!unfinished) {
    await checkAuth({ skipMigrate: true });
    return;
  }
  // The user has begun this sign-in since the app started, so it is still running.
  if (!wasInterrupted && !isRestored) return;

  showSignIn();
  // The sign-in screen has lost its input. Show that the app is busy, not waiting for the user.
  toast.loading(i18n.t('验证中...'), API_ERROR_TOAST);
  const { method, reply } = unfinished;
  const request = async () => ({ ...reply, tokens: new SignInTokens() });
  const outcome = await signIn(method, request).catch(showFailure);
  if (outcome === 'signedIn') {
    toast.dismiss(API_ERROR_TOAST.id);
    return;
  }
  // The moments are restored, and a later start loads the rest. So the user can enter the app.
  if (hasCompletedSignIn() && getUserId() === reply.profile.uid) {
    completeSignIn();
    // eslint-disable-next-line house/no-late-steps -- The user cannot leave the sign-in screen meanwhile.
    startOver('/(tabs)');
  }
}
