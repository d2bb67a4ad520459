import { Redirect } from 'expo-router';
import { useState, type ReactNode } from 'react';
import { hasCompletedSignIn } from '../auth/unfinishedSignIn';

/**
 * Redirects users who are not signed in to the sign-in screen, for example if they have opened a
 * link to the page.
 */
export function SignedInOnly({ children }: { children: ReactNode }) {
  // Only check this at the first render. A later sign-out opens the next screen itself, so this
  // component must not redirect again.
  const [isSignedIn] = useState(hasCompletedSignIn);
  return isSignedIn ? children : <Redirect href="/setting/sign-in" />;
}
