import { getUserId } from '@/core/profile';
import { startOver } from '@/session';
import { showSignIn } from '../sign-in/wayIn';
import { checkAuth } from './checkAuth';
import { tellFailure } from './failures';
import { signIn } from './signIn';
import { getUnfinishedSignIn, hasEntered } from './unfinishedSignIn';

/** Checks the session when the app starts, or goes on with a sign-in that the app's end broke off. */
export async function startAccount(): Promise<void> {
  const unfinished = getUnfinishedSignIn();
  if (!unfinished) {
    await checkAuth({ skipMigrate: true });
    return;
  }
  showSignIn();
  const { method, reply } = unfinished;
  const isIn = await signIn(method, async () => reply).catch(tellFailure);
  // The moments are there, and what else may be missing comes with a later start.
  if (!isIn && hasEntered() && getUserId() === reply.profile.uid) startOver('/(tabs)');
}
