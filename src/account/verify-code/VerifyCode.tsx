import { Redirect } from 'expo-router';
import { useEffect, useState, type ReactNode } from 'react';
import { useRouteParams } from '@/core/routes';
import { giveUpSignIn } from '../auth/signInAttempt';
import { hasEntered } from '../auth/unfinishedSignIn';
import { SignedInOnly } from '../sign-in/SignedInOnly';
import { SignedOutOnly } from '../sign-in/SignedOutOnly';
import { BindingCode } from './BindingCode';
import { EmailCode } from './EmailCode';
import { SmsCode } from './SmsCode';

type VerifyCodeParams = { email?: string; phone?: string; type?: 'login' | 'bind' };

/** Whoever goes back wants another way in, or none. */
function WayIn({ children }: { children: ReactNode }) {
  useEffect(() => giveUpSignIn, []);
  return <SignedOutOnly>{children}</SignedOutOnly>;
}

/** Where the code from an e-mail or an SMS is typed. */
export function VerifyCode() {
  const { email, phone, type } = useRouteParams<VerifyCodeParams>();
  const [isSignedIn] = useState(hasEntered);
  // The type comes a moment after the number, and who is signed in can only bind.
  const isBinding = !email && phone && (type ?? (isSignedIn ? 'bind' : 'login')) === 'bind';

  if (isBinding) {
    return (
      <SignedInOnly>
        <BindingCode phone={phone} />
      </SignedInOnly>
    );
  }
  return (
    <WayIn>
      {email ? (
        <EmailCode email={email} />
      ) : phone ? (
        <SmsCode phone={phone} />
      ) : (
        <Redirect href="/setting/sign-in" />
      )}
    </WayIn>
  );
}
