import { useCallback, useMemo, useState } from 'react';
import { RESET, store } from '@/core/state';
import { verifyCodeOnce } from './verifyCodeOnce';
import { appleService } from './appleService';
import {
  appleLoginOrSignup,
  googleLoginOrSignup,
  verifyEmailCode,
  verifySmsCode,
  type SignInMethod,
  type SignInReply,
} from './authApi';
import { codeEmailAtom } from './codeEmail';
import { showSignInError } from './failures';
import { signIn } from './signIn';

/**
 * Returns a function for each way to sign in. `emailLogin` and `smsLogin` resolve to whether the
 * user is signed in, and reject on failure. `googleLogin` and `appleLogin` show errors themselves
 * and never reject.
 */
export function useSignIn() {
  const [loading, setLoading] = useState(false);

  const runSignIn = useCallback(
    async (method: SignInMethod, request: () => Promise<SignInReply>) => {
      setLoading(true);
      try {
        const outcome = await signIn(method, request);
        return outcome === 'signedIn';
      } finally {
        setLoading(false);
      }
    },
    [],
  );

  const methods = useMemo(
    () => ({
      emailLogin: async (email: string, code: string) => {
        const verify = () => verifyCodeOnce(`${email} ${code}`, () => verifyEmailCode(email, code));
        const isSignedIn = await runSignIn('email', verify);
        if (isSignedIn) store.set(codeEmailAtom, RESET);
        return isSignedIn;
      },
      smsLogin: (areaCode: string, phone: string, code: string) =>
        runSignIn('mobile_phone_number', () =>
          verifyCodeOnce(`${phone} ${code}`, () => verifySmsCode(areaCode, phone, code)),
        ),
      googleLogin: async (idToken: string) => {
        await runSignIn('google', () => googleLoginOrSignup(idToken)).catch(showSignInError);
      },
      appleLogin: async () => {
        const request = async () => {
          const { credentials, givenName } = await appleService.login();
          const reply = await appleLoginOrSignup(credentials);
          return { ...reply, givenName };
        };
        await runSignIn('apple', request).catch(showSignInError);
      },
    }),
    [runSignIn],
  );
  return { loading, ...methods };
}
