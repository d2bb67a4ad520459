import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { toast } from '@/platform/toast';
import { startOver } from '@/session';
import { showSignIn } from '../sign-in/wayIn';
import { checkAuth } from './checkAuth';
import { API_TOAST, tellFailure } from './failures';
import { restoreLostSession } from './restoreLostSession';
import { signIn } from './signIn';
import { completeSignIn, isSigningIn } from './signInAttempt';
import { getUnfinishedSignIn, hasEntered } from './unfinishedSignIn';

/** Checks the session when the app starts, or goes on with a sign-in that the app's end broke off. */
export async function startAccount(): Promise<void> {
  // A quick user may have begun one before this runs.
  const isBrokenOff = !isSigningIn() && !!getUnfinishedSignIn();
  const isBack = await restoreLostSession();
  const unfinished = getUnfinishedSignIn();
  if (!unfinished) {
    await checkAuth({ skipMigrate: true });
    return;
  }
  // It has begun meanwhile, and goes on by itself.
  if (!isBrokenOff && !isBack) return;
  showSignIn();
  // The screen of the way in is empty again, and would look as if it waited for its user.
  toast.loading(i18n.t('验证中...'), API_TOAST);
  const { method, reply } = unfinished;
  const isIn = await signIn(method, async () => reply).catch(tellFailure);
  if (isIn) toast.dismiss(API_TOAST.id);
  // The moments are there, and what else may be missing comes with a later start.
  if (!isIn && hasEntered() && getUserId() === reply.profile.uid) {
    completeSignIn();
    // eslint-disable-next-line house/no-late-steps -- Its user waits where the app lets nobody else in.
    startOver('/(tabs)');
  }
}
