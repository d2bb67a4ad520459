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

/** Where the code was sent: either to an e-mail address or to a phone number. */
type CodeDestination = { email?: string; phone?: string };

/**
 * The URL parameters of this screen. `type` is "login" to sign in, or "bind" to add the phone
 * number to the signed-in account.
 */
type VerifyCodeParams = CodeDestination & { type?: string };

/** Whether the code binds the phone number to the signed-in account, instead of signing in. */
function isAddingPhoneNumber({ email, type }: VerifyCodeParams, isSignedIn: boolean): boolean {
  if (email) return false;
  // The router first sets only `phone`, and `type` a moment later. Until then, guess the purpose:
  // signed-in users add the number to their account, and all others sign in.
  return type ? type === 'bind' : isSignedIn;
}

/** The screen on which users enter a sign-in code. Leaving the screen cancels the sign-in. */
function SignInCodeScreen({ email, phone }: CodeDestination) {
  useEffect(() => cancelSignIn, []);
  if (email) return <EmailCodeScreen email={email} />;
  if (phone) return <SmsCodeScreen phone={phone} />;
  return <Redirect href="/setting/sign-in" />;
}

/** The screen for the code from an e-mail or SMS, either to sign in or to add a phone number. */
export function VerifyCode() {
  const params = useRouteParams<VerifyCodeParams>();
  // Keep the initial value. Otherwise, this screen could switch from signing in to adding the phone
  // number as soon as the sign-in succeeds.
  const [isSignedIn] = useState(hasCompletedSignIn);
  const { email, phone } = params;

  if (phone && isAddingPhoneNumber(params, isSignedIn)) {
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
