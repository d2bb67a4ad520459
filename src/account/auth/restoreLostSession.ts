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
function skipRegistrationIfAlreadyDone({ origin }: SessionLostInCrash): void {
  if (!atomStore.get(isRegisteringAtom) || !isRegistrationFinished(origin)) return;
  completeRegistration();
  // If a registration screen is open, leave it, because the registration is complete.
  if (getLinkingURL()?.includes('/register/')) openScreenAndCloseOthers('/(tabs)');
}

/**
 * Stores the newest tokens again. When a browser crashes, its storage can lose the last changes,
 * and then contains older tokens.
 */
function restoreRefreshedTokens(session: SessionLostInCrash): void {
  storeTokens(session);
  skipRegistrationIfAlreadyDone(session);
}

/**
 * Restores the latest sign-in after a crash has undone it. The caller must then complete the
 * sign-in. Resolves to false if the user has already signed in again.
 */
async function restoreSignIn(session: SessionLostInCrash, hadToken: boolean): Promise<boolean> {
  // If the device has a token, the crash has restored an older session, which the user had already
  // ended. End that session again.
  if (hadToken) await clearSessionAndShowSignIn();
  if (apiClient.getToken()) return false;
  // Store the sign-in before its tokens. If the app closed after storing only the tokens, its next
  // start would not complete the sign-in.
  storeUnfinishedSignInJson(session.origin);
  storeSession(session);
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
      const isStillSignedIn = hadToken && isBackupOfSignedInUser(session);
      if (!isStillSignedIn) return restoreSignIn(session, hadToken);
      restoreRefreshedTokens(session);
      return false;
    }
  }
}
