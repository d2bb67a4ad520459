import { getLinkingURL } from 'expo-linking';
import { apiClient } from '@/core/api';
import { belongsToStoredUser, readLostChange, setSessionOrigin } from '@/core/api/sessionBackup';
import { storeTokens } from '@/core/api/tokens';
import { store } from '@/core/state';
import { resetSession, startOver } from '@/session';
import { endRegistration, isRegisteringAtom } from '../register/registration';
import { markSignInUnfinished, parseSessionOrigin } from './unfinishedSignIn';

/** Ends the registration again if the crash has undone its end. */
function skipRegistration(): void {
  if (!store.get(isRegisteringAtom)) return;
  endRegistration();
  // Only leave the registration. If the app was opened on another page, that page stays.
  if (getLinkingURL()?.includes('/register/')) startOver('/(tabs)');
}

/**
 * Repeats a sign-out, sign-in or token refresh that a crash has reverted, because the browser had
 * not written it to the disk. Resolves to true if the tokens of a sign-in were restored. That
 * sign-in then has to be continued.
 */
export async function restoreLostSession(): Promise<boolean> {
  const hadToken = !!apiClient.getToken();
  const lostChange = await readLostChange();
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
    if (isRegistered) skipRegistration();
    return false;
  }

  // The tokens on the device belong to the session before. Its sign-out was reverted, too.
  if (hadToken) await resetSession();
  // The user has signed in again in the meantime.
  if (apiClient.getToken()) return false;
  setSessionOrigin(session.origin);
  storeTokens(session);
  markSignInUnfinished(session.origin);
  return true;
}
