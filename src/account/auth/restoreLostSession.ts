import { getLinkingURL } from 'expo-linking';
import { checkIsLoggedIn } from '@/core/api';
import { readChangeLostInCrash } from '@/core/api/sessionBackup';
import { storeSession, storeTokens } from '@/core/api/tokens';
import { atomStore } from '@/core/state';
import { clearSessionAndShowSignIn, openScreenAndCloseOthers } from '@/session';
import { completeRegistration, isRegisteringAtom } from '../register/registration';
import { isRegistrationFinished, storeUnfinishedSignInJson } from './unfinishedSignIn';

/**
 * Marks the registration as finished again if a browser crash has reverted this stored state.
 * Otherwise, the user would have to register again. Not needed if the crash has also undone the
 * sign-in, because the app then repeats the sign-in with its stored details.
 */
function restoreEndOfRegistration(signInDetailsJson: string): void {
  if (!atomStore.get(isRegisteringAtom) || !isRegistrationFinished(signInDetailsJson)) return;
  completeRegistration();
  // If the browser has reopened a registration page, close the page.
  if (getLinkingURL()?.includes('/register/')) openScreenAndCloseOthers('/(tabs)');
}

/** Signs the user out again if a browser crash has restored the tokens of an ended session. */
async function repeatSignOut(): Promise<void> {
  if (checkIsLoggedIn()) await clearSessionAndShowSignIn();
}

/**
 * Repeats the latest sign-in, sign-out or token refresh if a browser crash has undone it. This can
 * happen because browsers write changes to the disk with a delay. Afterwards, call
 * `getUnfinishedSignIn`, because a restored sign-in must still be completed.
 */
export async function restoreLostSession(): Promise<void> {
  const lostChange = await readChangeLostInCrash();
  switch (lostChange.kind) {
    case 'nothing':
      return;
    case 'tokenRefresh':
      storeTokens(lostChange.session);
      restoreEndOfRegistration(lostChange.session.signInDetailsJson);
      return;
    case 'signOut':
      await repeatSignOut();
      return;
    case 'signIn':
      // The browser crash may also have restored an older session, from which the user had signed
      // out. End that session first.
      await repeatSignOut();
      // If the user has signed in again in the meantime, keep the new session.
      if (checkIsLoggedIn()) return;
      // Store the sign-in details before the tokens. If the app closed with only the tokens stored,
      // its next start would not complete the sign-in.
      storeUnfinishedSignInJson(lostChange.session.signInDetailsJson);
      storeSession(lostChange.session);
  }
}
