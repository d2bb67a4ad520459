import { Redirect } from 'expo-router';
import { useEffect, useState } from 'react';
import { useRouteParams } from '@/core/routes';
import { cancelSignIn } from '../auth/signInAttempt';
import { hasCompletedSignIn } from '../auth/unfinishedSignIn';
import { SignedInOnly } from '../sign-in/SignedInOnly';
import { SignedOutOnly } from '../sign-in/SignedOutOnly';
import { BindPhoneCodeScreen } from './BindPhoneCodeScreen';
import { EmailCodeScreen } from './EmailCodeScreen';
import { SmsCodeScreen } from './SmsCodeScreen';

/** `type` is "login" if the code signs the user in, or "bind" if it binds the phone number. */
type VerifyCodeParams = { email?: string; phone?: string; type?: string };

/** Whether the code binds the phone number to the signed-in account, instead of signing in. */
function isBindingPhone({ email, type }: VerifyCodeParams, isSignedIn: boolean): boolean {
  if (email) return false;
  // The router provides `type` later than `phone`. Until then, decide by the session: signed-in
  // users bind their number, and all others sign in.
  return type ? type === 'bind' : isSignedIn;
}

/** Signs in with a code. Cancels the sign-in when the user leaves the screen. */
function SignInCodeScreen({ email, phone }: VerifyCodeParams) {
  useEffect(() => cancelSignIn, []);
  if (email) return <EmailCodeScreen email={email} />;
  if (phone) return <SmsCodeScreen phone={phone} />;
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
        <BindPhoneCodeScreen phone={phone} />
      </SignedInOnly>
    );
  }
  return (
    <SignedOutOnly>
      <SignInCodeScreen email={email} phone={phone} />
    </SignedOutOnly>
  );
}
