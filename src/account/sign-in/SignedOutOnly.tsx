import { Redirect } from 'expo-router';
import { useState, type ReactNode } from 'react';
import { hasEntered } from '../auth/unfinishedSignIn';

/** Who is signed in and comes by a bookmark or the browser's history belongs with the chats. */
export function SignedOutOnly({ children }: { children: ReactNode }) {
  // Read once: a sign-in that ends on this screen leads on by itself.
  const [isSignedIn] = useState(hasEntered);
  return isSignedIn ? <Redirect href="/" /> : children;
}
