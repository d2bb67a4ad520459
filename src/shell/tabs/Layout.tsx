import { Redirect } from 'expo-router';
import { useState } from 'react';
import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import { isRegisteringAtom } from '@/account/register/registration';
import { store } from '@/core/state';
import { AfterPaint } from '../later/AfterPaint';
import { later } from '../later/later';
import { TabNavigator } from './TabNavigator';

const MessagesServices = later('MessagesServices');

/** The home of a signed-in user. What counts the unread messages begins with it, on whichever tab. */
export function Layout() {
  // Read once: a sign-out leaves the tabs by itself.
  const [isSignedIn] = useState(hasCompletedSignIn);
  const [isRegistering] = useState(() => store.get(isRegisteringAtom));
  if (!isSignedIn) return <Redirect href="/setting/sign-in" />;
  if (isRegistering) return <Redirect href="/register/username" />;
  return (
    <>
      <TabNavigator />
      <AfterPaint>
        <MessagesServices />
      </AfterPaint>
    </>
  );
}
