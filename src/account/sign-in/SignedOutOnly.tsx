import { Redirect } from 'expo-router';
import { useState, type ReactNode } from 'react';
import { hasCompletedSignIn } from '../auth/unfinishedSignIn';

/** Redirects signed-in users to the chats, for example after opening a bookmark. */
export function SignedOutOnly({ children }: { children: ReactNode }) {
  // Keep the value of the first render. A sign-in opens the next screen itself, so do not redirect
  // when the user signs in.
  const [isSignedIn] = useState(hasCompletedSignIn);
  return isSignedIn ? <Redirect href="/" /> : children;
}
