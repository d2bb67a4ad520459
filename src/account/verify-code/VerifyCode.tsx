import { Redirect } from 'expo-router';
import { useEffect, useState } from 'react';
import { useRouteParams } from '@/core/routes';
import { cancelSignIn } from '../auth/signInAttempt';
import { hasCompletedSignIn } from '../auth/unfinishedSignIn';
import { SignedInOnly } from '../sign-in/SignedInOnly';
import { SignedOutOnly } from '../sign-in/SignedOutOnly';
import { BindPhoneCode } from './BindPhoneCode';
import { EmailSignInCode } from './EmailSignInCode';
import { SmsSignInCode } from './SmsSignInCode';

/** `type` is "login" or "bind". */
type VerifyCodeParams = { email?: string; phone?: string; type?: string };

/** Whether the code binds the phone number to the signed-in account, instead of signing in. */
function isBindingPhone({ email, type }: VerifyCodeParams, isSignedIn: boolean): boolean {
  if (email) return false;
  // The router provides `type` later than `phone`. Until then, decide by the session: signed-in
  // users bind their number, and all others sign in.
  return type ? type === 'bind' : isSignedIn;
}

/** Signs in with a code. Cancels the sign-in when the user leaves the screen. */
function SignInCode({ email, phone }: VerifyCodeParams) {
  useEffect(() => cancelSignIn, []);
  if (email) return <EmailSignInCode email={email} />;
  if (phone) return <SmsSignInCode phone={phone} />;
  return <Redirect href="/setting/sign-in" />;
}

/** The screen on which users enter a code from an e-mail or an SMS. */
export function VerifyCode() {
  const params = useRouteParams<VerifyCodeParams>();
  const [isSignedIn] = useState(hasCompletedSignIn);
  const { email, phone } = params;

  if (phone && isBindingPhone(params, isSignedIn)) {
    return (
      <SignedInOnly>
        <BindPhoneCode phone={phone} />
      </SignedInOnly>
    );
  }
  return (
    <SignedOutOnly>
      <SignInCode email={email} phone={phone} />
    </SignedOutOnly>
  );
}
