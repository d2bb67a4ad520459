import { Redirect } from 'expo-router';
import { useState, type ReactNode } from 'react';
import { hasCompletedSignIn } from '../auth/unfinishedSignIn';

/** Redirects users who are not signed in, for example after opening a link. */
export function SignedInOnly({ children }: { children: ReactNode }) {
  // Keep the value of the first render. A sign-out opens the next screen itself, so do not redirect
  // when the user signs out.
  const [isSignedIn] = useState(hasCompletedSignIn);
  return isSignedIn ? children : <Redirect href="/setting/sign-in" />;
}
