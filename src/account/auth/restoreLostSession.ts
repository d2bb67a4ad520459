import { getLinkingURL } from 'expo-linking';
import { apiClient } from '@/core/api';
import { readSignInOrSignOutLostInCrash } from '@/core/api/sessionBackup';
import { storeSession, storeTokens } from '@/core/api/tokens';
import { atomStore } from '@/core/state';
import { clearSessionAndShowSignIn, openScreenAndCloseOthers } from '@/session';
import { completeRegistration, isRegisteringAtom } from '../register/registration';
import { isRegistrationFinished, storeUnfinishedSignInJson } from './unfinishedSignIn';

/**
 * Marks the registration as finished again if a crash has undone the end of the registration.
 * Otherwise, the app would show the registration once more.
 */
function restoreEndOfRegistration(signInDetailsJson: string): void {
  if (!atomStore.get(isRegisteringAtom) || !isRegistrationFinished(signInDetailsJson)) return;
  completeRegistration();
  // If the browser has reopened a registration page, close the page.
  if (getLinkingURL()?.includes('/register/')) openScreenAndCloseOthers('/(tabs)');
}

/**
 * Repeats the latest sign-in, sign-out or token refresh if a browser crash has undone it. Browsers
 * write changes of the storage to the disk with a delay, so this function compares the stored
 * session with a backup that survives crashes. Does nothing on phones, which write immediately.
 *
 * Call `getUnfinishedSignIn` afterwards. It returns a restored sign-in, which must be completed.
 */
export async function restoreLostSession(): Promise<void> {
  const lostChange = await readSignInOrSignOutLostInCrash();
  if (lostChange.kind === 'nothing') return;
  if (lostChange.kind === 'tokenRefresh') {
    storeTokens(lostChange.session);
    restoreEndOfRegistration(lostChange.session.signInDetailsJson);
    return;
  }

  // The user had signed out of the stored session before the crash, so end the session again.
  if (apiClient.getToken()) await clearSessionAndShowSignIn();
  if (lostChange.kind === 'signOut') return;

  // Repeat the sign-in that followed, unless the user has signed in again in the meantime.
  if (apiClient.getToken()) return;
  // Store the sign-in before its tokens. If the app closed with only the tokens stored, its next
  // start would not complete the sign-in.
  storeUnfinishedSignInJson(lostChange.session.signInDetailsJson);
  storeSession(lostChange.session);
}
