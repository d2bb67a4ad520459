import { useCallback, useMemo, useState } from 'react';
import { RESET, store } from '@/core/state';
import { acceptOnce } from './acceptedCode';
import { appleService } from './appleService';
import {
  appleLoginOrSignup,
  googleLoginOrSignup,
  verifyEmailCode,
  verifySmsCode,
  type SignInMethod,
  type SignInReply,
} from './authApi';
import { codeAddressAtom } from './codeAddress';
import { tellFailure } from './failures';
import { signIn } from './signIn';

/** The ways to sign in. Those with a code reject when it fails, the others say why themselves. */
export function useSignIn() {
  const [loading, setLoading] = useState(false);

  const run = useCallback(async (method: SignInMethod, request: () => Promise<SignInReply>) => {
    setLoading(true);
    try {
      return await signIn(method, request);
    } finally {
      setLoading(false);
    }
  }, []);

  const ways = useMemo(
    () => ({
      emailLogin: async (email: string, code: string) => {
        const verify = () => acceptOnce(`${email} ${code}`, () => verifyEmailCode(email, code));
        const isSignedIn = await run('email', verify);
        if (isSignedIn) store.set(codeAddressAtom, RESET);
        return isSignedIn;
      },
      smsLogin: (areaCode: string, phone: string, code: string) =>
        run('mobile_phone_number', () =>
          acceptOnce(`${phone} ${code}`, () => verifySmsCode(areaCode, phone, code)),
        ),
      googleLogin: async (idToken: string) => {
        await run('google', () => googleLoginOrSignup(idToken)).catch(tellFailure);
      },
      appleLogin: async () => {
        const request = async () => {
          const { credentials, givenName } = await appleService.login();
          return { ...(await appleLoginOrSignup(credentials)), givenName };
        };
        await run('apple', request).catch(tellFailure);
      },
    }),
    [run],
  );
  return { loading, ...ways };
}
