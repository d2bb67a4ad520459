import { Redirect } from 'expo-router';
import { useEffect, useState } from 'react';
import { useRouteParams } from '@/core/routes';
import { cancelSignIn } from '../auth/signInAttempt';
import { hasCompletedSignIn } from '../auth/unfinishedSignIn';
import { SignedInOnly } from '../sign-in/SignedInOnly';
import { SignedOutOnly } from '../sign-in/SignedOutOnly';
import { EnterCodeToAddPhoneNumberScreen } from './EnterCodeToAddPhoneNumberScreen';
import { EmailCodeScreen } from './EmailCodeScreen';
import { SmsCodeScreen } from './SmsCodeScreen';

type VerifyCodeParams = {
  /** Where the code was sent: either to an e-mail address or to a phone number. */
  email?: string;
  phone?: string;
  /** "login" to sign in, or "bind" to add the phone number to the signed-in account. */
  type?: 'login' | 'bind';
};

/** The screen on which users enter a sign-in code. Leaving the screen cancels the sign-in. */
function SignInCodeScreen({ email, phone }: Pick<VerifyCodeParams, 'email' | 'phone'>) {
  useEffect(() => {
    return () => cancelSignIn();
  }, []);
  if (email) return <EmailCodeScreen email={email} />;
  if (phone) return <SmsCodeScreen phone={phone} />;
  return <Redirect href="/setting/sign-in" />;
}

/** The screen for the code from an e-mail or SMS, either to sign in or to add a phone number. */
export function VerifyCode() {
  const { email, phone, type } = useRouteParams<VerifyCodeParams>();
  // Keep the initial value. Otherwise, this screen could switch from signing in to adding the phone
  // number as soon as the sign-in succeeds.
  const [isSignedIn] = useState(hasCompletedSignIn);
  // The router first sets only `phone`, and `type` a moment later. Until then, assume that signed-in
  // users add the number to their account, and that all others sign in.
  const purpose = type ?? (isSignedIn ? 'bind' : 'login');

  if (phone && !email && purpose === 'bind') {
    return (
      <SignedInOnly>
        <EnterCodeToAddPhoneNumberScreen phone={phone} />
      </SignedInOnly>
    );
  }
  return (
    <SignedOutOnly>
      <SignInCodeScreen email={email} phone={phone} />
    </SignedOutOnly>
  );
}
