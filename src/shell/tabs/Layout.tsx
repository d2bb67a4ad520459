import { Redirect } from 'expo-router';
import { useState } from 'react';
import { hasEntered } from '@/account/auth/unfinishedSignIn';
import { isRegisteringAtom } from '@/account/register/registration';
import { store } from '@/core/state';
import { TabNavigator } from './TabNavigator';

/** The home of a signed-in user. */
export function Layout() {
  // Read once: a sign-out leaves the tabs by itself.
  const [isSignedIn] = useState(hasEntered);
  const [isRegistering] = useState(() => store.get(isRegisteringAtom));
  if (!isSignedIn) return <Redirect href="/setting/sign-in" />;
  if (isRegistering) return <Redirect href="/register/username" />;
  return <TabNavigator />;
}
