import { useEffect, useEffectEvent, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { LoginType } from '@/model';
import { canStoreChatsOrShowError } from '../auth/canStoreChatsOrShowError';
import { showSignInError } from '../auth/failures';
import { googleSignIn } from '../auth/googleSignIn';
import { useSignIn } from '../auth/useSignIn';

type SignInProvider = LoginType.APPLE | LoginType.GOOGLE;

/** Asks the user to sign in to Google. Resolves to undefined if Google returns no token. */
async function requestGoogleToken(): Promise<string | undefined> {
  try {
    return await googleSignIn.login();
  } catch (error) {
    // Show no message. Google's own dialogs explain problems such as missing Play services.
    logger.log('Google returned no token:', error);
    return undefined;
  }
}

/**
 * Calls `onToken` if Google has redirected the browser back to this page with a token in the URL.
 */
function useGoogleRedirect(onToken: (token: string) => void): void {
  const takeToken = useEffectEvent(() => {
    const token = googleSignIn.takeReturnedToken();
    if (token) onToken(token);
  });
  useEffect(() => {
    // `onToken` sets state, which an effect should not do directly, so call it from a timer.
    const timer = setTimeout(takeToken);
    return () => clearTimeout(timer);
  }, []);
}

const trackPress = (provider: SignInProvider): void =>
  sensorTrack.click('account_login_click', { content_info: { content: provider } });

/** Signs in with a provider, and shows errors. Ignores presses while a sign-in is running. */
export function useProviderSignIn() {
  const { appleLogin, googleLogin } = useSignIn();
  /**
   * The provider whose sign-in is running, or null. Unlike `loading` of `useSignIn`, this includes
   * the time in which the provider's own dialog is open.
   */
  const [running, setRunning] = useState<SignInProvider | null>(null);

  /** Runs `signIn`. Never rejects: errors are shown to the user. */
  const runSignIn = async (provider: SignInProvider, signIn: () => Promise<unknown>) => {
    if (running) return;
    setRunning(provider);
    try {
      await signIn();
    } catch (error) {
      showSignInError(error);
    } finally {
      setRunning(null);
    }
  };

  const signInWithApple = async () => {
    trackPress(LoginType.APPLE);
    // Unlike browsers, iPhones can always store chats, so do not call `canStoreChatsOrShowError`.
    await appleLogin();
  };
  const signInWithGoogle = async () => {
    trackPress(LoginType.GOOGLE);
    const isStorageAvailable = await canStoreChatsOrShowError();
    if (!isStorageAvailable) return;
    const token = await requestGoogleToken();
    if (token) await googleLogin(token);
  };
  // Do not call `canStoreChatsOrShowError` again. `signInWithGoogle` has called it before the
  // redirect.
  useGoogleRedirect((token) => {
    void runSignIn(LoginType.GOOGLE, () => googleLogin(token));
  });

  return {
    running,
    pressApple: () => void runSignIn(LoginType.APPLE, signInWithApple),
    pressGoogle: () => void runSignIn(LoginType.GOOGLE, signInWithGoogle),
  };
}
