import { getLinkingURL } from 'expo-linking';
import { apiClient } from '@/core/api';
import {
  isBackupOfSignedInUser,
  readSignInOrSignOutLostInCrash,
  type SignInOrSignOutLostInCrash,
} from '@/core/api/sessionBackup';
import { storeSession, storeTokens } from '@/core/api/tokens';
import { atomStore } from '@/core/state';
import { clearSessionAndShowSignIn, openScreenAndCloseOthers } from '@/session';
import { completeRegistration, isRegisteringAtom } from '../register/registration';
import { isRegistrationFinished, storeUnfinishedSignInJson } from './unfinishedSignIn';

/*
 * Browsers write changes of the storage to the disk with a delay. So a crash can revert the latest
 * sign-in, sign-out or token refresh. This module finds the lost change in the backup of the
 * session, and repeats it.
 */

/**
 * A session, with its tokens, that a browser crash has removed from the storage or replaced by an
 * older state.
 */
type SessionLostInCrash = Extract<SignInOrSignOutLostInCrash, { kind: 'session' }>['session'];

/**
 * If the user had finished the registration before the crash, marks it as finished again.
 * Otherwise, the app would show the registration once more.
 */
function skipRegistrationIfAlreadyDone({ signInDetailsJson }: SessionLostInCrash): void {
  if (!atomStore.get(isRegisteringAtom) || !isRegistrationFinished(signInDetailsJson)) return;
  completeRegistration();
  // If a registration screen is open, close it, because the registration is complete.
  if (getLinkingURL()?.includes('/register/')) openScreenAndCloseOthers('/(tabs)');
}

/**
 * Restores the latest sign-in if the browser crashed before writing it to the disk, unless the user
 * has already signed in again. Stores the sign-in as unfinished, so that the app repeats its last
 * steps, such as restoring the user's posts. The results of these steps may be lost, too.
 */
async function restoreUnfinishedSignIn(
  session: SessionLostInCrash,
  hadToken: boolean,
): Promise<void> {
  // If the device has a token, the token belongs to an older session. The user had ended that
  // session, but the browser crashed before writing this to the disk. So end the session again.
  if (hadToken) await clearSessionAndShowSignIn();
  if (apiClient.getToken()) return;
  // Store the sign-in before its tokens. If the app closed after storing only the tokens, its next
  // start would not complete the sign-in.
  storeUnfinishedSignInJson(session.signInDetailsJson);
  storeSession(session);
}

/**
 * Repeats the latest sign-in, sign-out or token refresh if a browser crash has undone it. Call
 * `getUnfinishedSignIn` afterwards: it returns a restored sign-in, which must then be completed.
 */
export async function restoreLostSession(): Promise<void> {
  const hadToken = !!apiClient.getToken();
  const lostChange = await readSignInOrSignOutLostInCrash();
  switch (lostChange.kind) {
    case 'nothing':
      return;
    case 'signOut':
      if (hadToken) await clearSessionAndShowSignIn();
      return;
    case 'session': {
      const { session } = lostChange;
      const isStillSignedIn = hadToken && isBackupOfSignedInUser(session);
      if (!isStillSignedIn) {
        await restoreUnfinishedSignIn(session, hadToken);
        return;
      }
      // The user is still signed in, so restore only what the crash may have reverted: the newest
      // tokens, and the record that the registration is finished.
      storeTokens(session);
      skipRegistrationIfAlreadyDone(session);
    }
  }
}
