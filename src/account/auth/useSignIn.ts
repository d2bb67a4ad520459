import { useState } from 'react';
import { atomStore, RESET } from '@/core/state';
import { appleService } from './appleService';
import {
  appleLoginOrSignup,
  googleLoginOrSignup,
  verifyEmailCode,
  verifySmsCode,
  type SignInDetailsWithTokens,
  type SignInMethod,
} from './authApi';
import { codeRecipientEmailAtom } from './sentCode';
import { signIn } from './signIn';
import { verifySignInCodeOnce } from './verifySignInCodeOnce';

/**
 * The users' names, keyed by Apple user id. Apple sends a name only once, so keep it in case the
 * sign-in fails and the user tries again.
 */
const namesFromApple = new Map<string, string>();

async function authenticateWithApple(): Promise<SignInDetailsWithTokens> {
  const { credentials, givenName } = await appleService.login();
  if (givenName) namesFromApple.set(credentials.userIdentifier, givenName);
  const reply = await appleLoginOrSignup(credentials);
  return { ...reply, givenName: namesFromApple.get(credentials.userIdentifier) };
}

/**
 * Returns one function for each way to sign in. Each function resolves to false if the sign-in was
 * cancelled or the user's roles could not be loaded. If the sign-in fails, the function rejects,
 * and the caller must show the error with `showSignInError`.
 */
export function useSignIn() {
  // Count the sign-ins, because two can overlap: a cancelled sign-in may still be running when the
  // next one begins.
  const [runningSignIns, setRunningSignIns] = useState(0);

  const runSignIn = async (
    method: SignInMethod,
    request: () => Promise<SignInDetailsWithTokens>,
  ): Promise<boolean> => {
    setRunningSignIns((count) => count + 1);
    try {
      const outcome = await signIn(method, request);
      return outcome === 'signedIn';
    } finally {
      setRunningSignIns((count) => count - 1);
    }
  };

  return {
    loading: runningSignIns > 0,
    async emailLogin(email: string, code: string): Promise<boolean> {
      const isSignedIn = await runSignIn('email', () =>
        verifySignInCodeOnce({ sentTo: email, code }, () => verifyEmailCode(email, code)),
      );
      if (isSignedIn) atomStore.set(codeRecipientEmailAtom, RESET);
      return isSignedIn;
    },
    smsLogin(areaCode: string, phone: string, code: string): Promise<boolean> {
      return runSignIn('mobile_phone_number', () =>
        verifySignInCodeOnce({ sentTo: `+${areaCode} ${phone}`, code }, () =>
          verifySmsCode(areaCode, phone, code),
        ),
      );
    },
    googleLogin: (idToken: string) => runSignIn('google', () => googleLoginOrSignup(idToken)),
    appleLogin: () => runSignIn('apple', authenticateWithApple),
  };
}
