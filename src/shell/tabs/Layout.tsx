import { Redirect } from 'expo-router';
import { useState } from 'react';
import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import { isRegisteringAtom } from '@/account/register/registration';
import { atomStore } from '@/core/state';
import { AfterPaint } from '../later/AfterPaint';
import { createPreloadedComponent } from '../later/lazyComponents';
import { TabNavigator } from './TabNavigator';

const ChatListBackgroundTasks = createPreloadedComponent('ChatListBackgroundTasks');

/** The app's tabs. Redirects users to the sign-in or registration screen if necessary. */
export function Layout() {
  // Read the sign-in state only in the first render. A sign-out opens the sign-in screen itself, so
  // this component must not redirect the user again.
  const [isSignedIn] = useState(hasCompletedSignIn);
  const [isRegistering] = useState(() => atomStore.get(isRegisteringAtom));
  if (!isSignedIn) return <Redirect href="/setting/sign-in" />;
  if (isRegistering) return <Redirect href="/register/username" />;
  return (
    <>
      <TabNavigator />
      <AfterPaint>
        <ChatListBackgroundTasks />
      </AfterPaint>
    </>
  );
}
