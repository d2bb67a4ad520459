import { getLinkingURL } from 'expo-linking';
import { apiClient } from '@/core/api';
import {
  isSessionOfStoredUser,
  readSignInOrSignOutLostInCrash,
  type SignInOrSignOutLostInCrash,
} from '@/core/api/sessionBackup';
import { storeSession, storeTokens } from '@/core/api/tokens';
import { atomStore } from '@/core/state';
import { clearSessionAndShowSignIn, openScreenAndCloseOthers } from '@/session';
import { completeRegistration, isRegisteringAtom } from '../register/registration';
import { isSignInJsonOfRegisteredUser, storeUnfinishedSignInJson } from './unfinishedSignIn';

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
 * Ends the registration if the user had finished it before the crash. Otherwise, the app would
 * repeat the registration.
 */
function skipRegistrationIfAlreadyDone({ origin }: SessionLostInCrash): void {
  if (!atomStore.get(isRegisteringAtom) || !isSignInJsonOfRegisteredUser(origin)) return;
  completeRegistration();
  // If the app was opened on a registration screen, show the main screen instead.
  if (getLinkingURL()?.includes('/register/')) openScreenAndCloseOthers('/(tabs)');
}

/**
 * A browser crash can replace the newest tokens with older ones. Stores the newest tokens again.
 * The user is still signed in.
 */
function restoreRefreshedTokens(session: SessionLostInCrash): void {
  storeTokens(session);
  skipRegistrationIfAlreadyDone(session);
}

/**
 * Signs the user in again after a browser crash has undone the sign-in. The caller must then
 * continue the sign-in, for example with the registration. Resolves to false if the user has
 * already signed in again.
 */
async function restoreSignIn(session: SessionLostInCrash, hadToken: boolean): Promise<boolean> {
  // If a token is stored, it belongs to an earlier session, which the user had ended before the
  // crash. End that session again.
  if (hadToken) await clearSessionAndShowSignIn();
  if (apiClient.getToken()) return false;
  storeSession(session);
  storeUnfinishedSignInJson(session.origin);
  return true;
}

/**
 * Repeats the latest sign-in, sign-out or token refresh if a browser crash has undone it. Resolves
 * to true if the tokens of a sign-in were restored. The caller must then continue that sign-in.
 */
export async function restoreLostSession(): Promise<boolean> {
  const hadToken = !!apiClient.getToken();
  const lostChange = await readSignInOrSignOutLostInCrash();
  switch (lostChange.kind) {
    case 'nothing':
      return false;
    case 'signOut':
      if (hadToken) await clearSessionAndShowSignIn();
      return false;
    case 'session': {
      const { session } = lostChange;
      const isStillSignedIn = hadToken && isSessionOfStoredUser(session);
      if (!isStillSignedIn) return restoreSignIn(session, hadToken);
      restoreRefreshedTokens(session);
      return false;
    }
  }
}
