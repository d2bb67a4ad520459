import { Redirect } from 'expo-router';
import { useState, type ReactNode } from 'react';
import { hasCompletedSignIn } from '../auth/unfinishedSignIn';

/** Redirects signed-in users to the chats, for example after opening a bookmark. */
export function SignedOutOnly({ children }: { children: ReactNode }) {
  // Read only once, because a sign-in navigates by itself.
  const [isSignedIn] = useState(hasCompletedSignIn);
  return isSignedIn ? <Redirect href="/" /> : children;
}
