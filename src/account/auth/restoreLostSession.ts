import { getLinkingURL } from 'expo-linking';
import { apiClient } from '@/core/api';
import { isOfStoredUser, readLostSession, setSessionOrigin } from '@/core/api/sessionCopy';
import { storeTokens } from '@/core/api/tokens';
import { store } from '@/core/state';
import { resetSession, startOver } from '@/session';
import { endRegistration, isRegisteringAtom } from '../register/registration';
import { readOrigin, reopenSignIn } from './unfinishedSignIn';

/** The crash may have taken back that the last step is done. */
function skipRegistration(): void {
  if (!store.get(isRegisteringAtom)) return;
  endRegistration();
  // Another page stays: only the tabs have led to the first step.
  if (getLinkingURL()?.includes('/register/')) startOver('/(tabs)');
}

/**
 * Makes up for a sign-out, a sign-in or both that a browser had no time to write to the disk before
 * it crashed. Answers whether a sign-in came back.
 */
export async function restoreLostSession(): Promise<boolean> {
  const token = apiClient.getToken();
  const lost = await readLostSession();
  if (lost === undefined) return false;
  if (token && lost && isOfStoredUser(lost)) {
    // What is noted of the session from here on goes with its newest tokens.
    storeTokens(lost);
    if (readOrigin(lost.origin)?.reply.isSignUp === false) skipRegistration();
    return false;
  }
  if (token) await resetSession();
  if (!lost || apiClient.getToken()) return false;
  setSessionOrigin(lost.origin);
  storeTokens(lost);
  reopenSignIn(lost.origin);
  return true;
}
