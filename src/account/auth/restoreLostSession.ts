import { getLinkingURL } from 'expo-linking';
import { apiClient } from '@/core/api';
import {
  isSessionOfStoredUser,
  readRevertedSessionChange,
  type RevertedSessionChange,
} from '@/core/api/sessionBackup';
import { storeSession, storeTokens } from '@/core/api/tokens';
import { store } from '@/core/state';
import { openAsOnlyScreen, resetSession } from '@/session';
import { endRegistration, isRegisteringAtom } from '../register/registration';
import { hasFinishedRegistration, markSignInUnfinished } from './unfinishedSignIn';

/*
 * Browsers write changes of the storage to the disk with a delay. So a crash can revert the latest
 * sign-in, sign-out or token refresh. This module finds the lost change in the backup of the
 * session, and repeats it.
 */

/** The session of a sign-in or token refresh that a browser crash has undone, with its tokens. */
type LostSession = Extract<RevertedSessionChange, { kind: 'session' }>['session'];

/**
 * Ends the registration if the user had finished it before the crash. Otherwise, the app would
 * repeat the registration.
 */
function endRegistrationIfFinished({ origin }: LostSession): void {
  if (!store.get(isRegisteringAtom) || !hasFinishedRegistration(origin)) return;
  endRegistration();
  // Leave the registration screens. If the app was opened on another screen, stay there.
  if (getLinkingURL()?.includes('/register/')) openAsOnlyScreen('/(tabs)');
}

/**
 * Restores the tokens of a token refresh that a browser crash has undone. The user is still signed
 * in.
 */
function restoreRefreshedTokens(session: LostSession): void {
  storeTokens(session);
  endRegistrationIfFinished(session);
}

/**
 * Restores the tokens of a sign-in that a browser crash has undone. The caller must continue that
 * sign-in, which also decides whether the user still has to register. Resolves to false if the user
 * has signed in since the crash, because the new session must be kept.
 */
async function restoreSignIn(session: LostSession, hadToken: boolean): Promise<boolean> {
  // The crash has also undone the sign-out from an earlier session, so the tokens of that session
  // are stored again. End that session first.
  if (hadToken) await resetSession();
  if (apiClient.getToken()) return false;
  storeSession(session);
  markSignInUnfinished(session.origin);
  return true;
}

/**
 * Repeats the latest sign-in, sign-out or token refresh if a browser crash has undone it. Resolves
 * to true if the tokens of a sign-in were restored. The caller must then continue that sign-in.
 */
export async function restoreLostSession(): Promise<boolean> {
  const hadToken = !!apiClient.getToken();
  const lostChange = await readRevertedSessionChange();
  switch (lostChange.kind) {
    case 'nothing':
      return false;
    case 'signOut':
      if (hadToken) await resetSession();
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
