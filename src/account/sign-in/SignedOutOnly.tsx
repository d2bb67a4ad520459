import { Redirect } from 'expo-router';
import { useState, type ReactNode } from 'react';
import { hasCompletedSignIn } from '../auth/unfinishedSignIn';

/** Redirects signed-in users to the chats, for example after opening a bookmark. */
export function SignedOutOnly({ children }: { children: ReactNode }) {
  // Read this only once. A sign-in opens the next screen itself, so this component must not
  // redirect during a sign-in.
  const [isSignedIn] = useState(hasCompletedSignIn);
  return isSignedIn ? <Redirect href="/" /> : children;
}
