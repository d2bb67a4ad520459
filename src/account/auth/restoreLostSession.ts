import { getLinkingURL } from 'expo-linking';
import { apiClient } from '@/core/api';
import {
  belongsToStoredUser,
  readRevertedChange,
  setSessionOrigin,
} from '@/core/api/sessionBackup';
import { storeTokens } from '@/core/api/tokens';
import { store } from '@/core/state';
import { resetSession, startOver } from '@/session';
import { endRegistration, isRegisteringAtom } from '../register/registration';
import { markSignInUnfinished, parseSessionOrigin } from './unfinishedSignIn';

/**
 * Marks the registration as finished again, because a crash has reverted this. Otherwise, the app
 * would repeat the registration.
 */
function markRegistrationFinished(): void {
  if (!store.get(isRegisteringAtom)) return;
  endRegistration();
  // Leave the registration screens. If the app was opened on another screen, stay there.
  if (getLinkingURL()?.includes('/register/')) startOver('/(tabs)');
}

/**
 * After a crash, repeats the last change of the session that the browser had not written to the
 * disk yet: a sign-out, a sign-in or a token refresh. Resolves to true if the tokens of a sign-in
 * were restored. The caller must then continue this sign-in.
 */
export async function restoreLostSession(): Promise<boolean> {
  const hadToken = !!apiClient.getToken();
  const lostChange = await readRevertedChange();
  if (lostChange.kind === 'nothing') return false;
  if (lostChange.kind === 'signOut') {
    if (hadToken) await resetSession();
    return false;
  }

  const { session } = lostChange;
  const isTokenRefresh = hadToken && belongsToStoredUser(session);
  if (isTokenRefresh) {
    storeTokens(session);
    const isRegistered = parseSessionOrigin(session.origin)?.reply.isSignUp === false;
    if (isRegistered) markRegistrationFinished();
    return false;
  }

  // The stored tokens belong to an earlier session, whose sign-out was reverted, too. End that
  // session first.
  if (hadToken) await resetSession();
  // If the user has signed in again while the earlier session was being cleared, keep the new
  // session.
  if (apiClient.getToken()) return false;
  setSessionOrigin(session.origin);
  storeTokens(session);
  markSignInUnfinished(session.origin);
  return true;
}
