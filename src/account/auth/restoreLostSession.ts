import { getLinkingURL } from 'expo-linking';
import { apiClient } from '@/core/api';
import {
  belongsToStoredUser,
  readRevertedChange,
  setSessionOriginWithoutBackup,
  type RevertedChange,
} from '@/core/api/sessionBackup';
import { storeTokens } from '@/core/api/tokens';
import { store } from '@/core/state';
import { openAsOnlyScreen, resetSession } from '@/session';
import { endRegistration, isRegisteringAtom } from '../register/registration';
import { hasFinishedRegistration, markSignInUnfinished } from './unfinishedSignIn';

/*
 * Browsers write changes of the storage to the disk with a delay. So a crash can revert the latest
 * sign-in, sign-out or token refresh. This module finds the lost change in the backup of the
 * session, and repeats it.
 */

/**
 * A session that a browser crash has undone, with its tokens. The crash has reverted a sign-in or a
 * token refresh.
 */
type RevertedSession = Extract<RevertedChange, { kind: 'session' }>['session'];

/**
 * Ends the registration if the user had finished it before the crash. Otherwise, the app would
 * repeat the registration.
 */
function endFinishedRegistration({ origin }: RevertedSession): void {
  if (!store.get(isRegisteringAtom) || !hasFinishedRegistration(origin)) return;
  endRegistration();
  // Leave the registration screens. If the app was opened on another screen, stay there.
  if (getLinkingURL()?.includes('/register/')) openAsOnlyScreen('/(tabs)');
}

/**
 * Stores the tokens of the reverted sign-in again. Returns false if the user has signed in since
 * then, because the new session must be kept.
 */
function restoreSignInTokens(session: RevertedSession): boolean {
  if (apiClient.getToken()) return false;
  setSessionOriginWithoutBackup(session.origin);
  storeTokens(session);
  markSignInUnfinished(session.origin);
  return true;
}

/**
 * Repeats the latest sign-in, sign-out or token refresh if a browser crash has undone it. Resolves
 * to true if the tokens of a sign-in were restored. The caller must then continue that sign-in.
 */
export async function restoreLostSession(): Promise<boolean> {
  const hadToken = !!apiClient.getToken();
  const lostChange = await readRevertedChange();
  switch (lostChange.kind) {
    case 'nothing':
      return false;
    case 'signOut':
      if (hadToken) await resetSession();
      return false;
    case 'session': {
      const { session } = lostChange;
      if (hadToken && belongsToStoredUser(session)) {
        // The user is still signed in. The crash has reverted only a token refresh, so store the
        // new tokens again.
        storeTokens(session);
        endFinishedRegistration(session);
        return false;
      }
      // The crash has reverted the sign-out of an earlier session, whose tokens are now stored
      // again. End that session first.
      if (hadToken) await resetSession();
      return restoreSignInTokens(session);
    }
  }
}
