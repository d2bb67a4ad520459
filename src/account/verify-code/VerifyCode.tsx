import { Redirect } from 'expo-router';
import { useEffect, useState, type ReactNode } from 'react';
import { useRouteParams } from '@/core/routes';
import { cancelSignIn } from '../auth/signInAttempt';
import { hasCompletedSignIn } from '../auth/unfinishedSignIn';
import { SignedInOnly } from '../sign-in/SignedInOnly';
import { SignedOutOnly } from '../sign-in/SignedOutOnly';
import { BindPhoneCode } from './BindPhoneCode';
import { EmailSignInCode } from './EmailSignInCode';
import { SmsSignInCode } from './SmsSignInCode';

type VerifyCodeParams = { email?: string; phone?: string; type?: 'login' | 'bind' };

/** Cancels the sign-in when the user leaves the screen. */
function CancelSignInOnLeave({ children }: { children: ReactNode }) {
  useEffect(() => cancelSignIn, []);
  return <SignedOutOnly>{children}</SignedOutOnly>;
}

function SignInCode({ email, phone }: VerifyCodeParams) {
  if (email) return <EmailSignInCode email={email} />;
  if (phone) return <SmsSignInCode phone={phone} />;
  return <Redirect href="/setting/sign-in" />;
}

/** The screen on which users enter a code from an e-mail or an SMS. */
export function VerifyCode() {
  const { email, phone, type } = useRouteParams<VerifyCodeParams>();
  const [isSignedIn] = useState(hasCompletedSignIn);
  // The router provides `type` later than `phone`. Until then, assume that signed-in users are
  // binding a number.
  const purpose = type ?? (isSignedIn ? 'bind' : 'login');

  if (phone && !email && purpose === 'bind') {
    return (
      <SignedInOnly>
        <BindPhoneCode phone={phone} />
      </SignedInOnly>
    );
  }
  return (
    <CancelSignInOnLeave>
      <SignInCode email={email} phone={phone} />
    </CancelSignInOnLeave>
  );
}
