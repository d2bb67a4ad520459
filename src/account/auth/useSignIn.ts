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
import { emailAddressOfSentCodeAtom } from './codeEmail';
import { signIn } from './signIn';
import { verifySignInCodeOnce } from './verifySignInCodeOnce';

async function authenticateWithApple(): Promise<SignInDetailsWithTokens> {
  const { credentials, givenName } = await appleService.login();
  const reply = await appleLoginOrSignup(credentials);
  return { ...reply, givenName };
}

/**
 * Returns one function for each way to sign in. Each function resolves to whether the user is
 * signed in, and rejects if the sign-in fails. The caller must show the error with
 * `showSignInError`.
 */
export function useSignIn() {
  /**
   * Identifies the sign-in that was started last, or null if that sign-in has ended. The end of an
   * earlier sign-in does not change this value.
   */
  const [newestAttempt, setNewestAttempt] = useState<symbol | null>(null);

  const runSignIn = async (
    method: SignInMethod,
    request: () => Promise<SignInDetailsWithTokens>,
  ): Promise<boolean> => {
    const attempt = Symbol(method);
    setNewestAttempt(attempt);
    try {
      const outcome = await signIn(method, request);
      return outcome === 'signedIn';
    } finally {
      setNewestAttempt((newest) => (newest === attempt ? null : newest));
    }
  };

  return {
    loading: newestAttempt !== null,
    async emailLogin(email: string, code: string): Promise<boolean> {
      const verify = () =>
        verifySignInCodeOnce(`${email} ${code}`, () => verifyEmailCode(email, code));
      const isSignedIn = await runSignIn('email', verify);
      if (isSignedIn) atomStore.set(emailAddressOfSentCodeAtom, RESET);
      return isSignedIn;
    },
    smsLogin(areaCode: string, phone: string, code: string): Promise<boolean> {
      const verify = () => verifySmsCode(areaCode, phone, code);
      return runSignIn('mobile_phone_number', () =>
        verifySignInCodeOnce(`${areaCode} ${phone} ${code}`, verify),
      );
    },
    googleLogin: (idToken: string) => runSignIn('google', () => googleLoginOrSignup(idToken)),
    appleLogin: () => runSignIn('apple', authenticateWithApple),
  };
}
