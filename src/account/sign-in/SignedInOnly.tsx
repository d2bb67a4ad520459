import { Redirect } from 'expo-router';
import { useState, type ReactNode } from 'react';
import { hasEntered } from '../auth/unfinishedSignIn';

/** Who comes by a link and is not signed in has to do that first. */
export function SignedInOnly({ children }: { children: ReactNode }) {
  // Read once: a sign-out leaves the screen by itself.
  const [isSignedIn] = useState(hasEntered);
  return isSignedIn ? children : <Redirect href="/setting/sign-in" />;
}
