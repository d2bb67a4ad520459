import { getLinkingURL } from 'expo-linking';
import { apiClient } from '@/core/api';
import { readLostSession, setSessionOrigin } from '@/core/api/sessionCopy';
import { storeTokens } from '@/core/api/tokens';
import { getUserId } from '@/core/profile';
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
  // Tokens that were only renewed are good in their older form, too, and may be in use by now.
  const origin = readOrigin(lost?.origin);
  const isRenewed = !!origin && origin.reply.profile.uid === getUserId();
  if (token && !isRenewed) await resetSession();
  if (token && isRenewed && origin?.reply.isSignUp === false) skipRegistration();
  if (!lost || apiClient.getToken()) return false;
  setSessionOrigin(lost.origin);
  storeTokens(lost);
  reopenSignIn(lost.origin);
  return true;
}
