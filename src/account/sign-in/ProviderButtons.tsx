import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { isIos } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { loginTypeAtom, useAtomValue } from '@/core/state';
import { LoginType } from '@/model';
import { rgbToHex, useTheme } from '@/ui/theme';
import { checkChatStorage } from '../auth/checkChatStorage';
import { showSignInError } from '../auth/failures';
import { googleService } from '../auth/googleService';
import { useSignIn } from '../auth/useSignIn';
import { AppleButton } from './AppleButton';
import { GoogleLogo } from './providerLogos';
import { LastUsedBadge, ProviderButton } from './ProviderButton';
import { canSignInWithApple, canSignInWithGoogle } from './signInMethods';

type SignInProvider = LoginType.APPLE | LoginType.GOOGLE;

/** Asks the user to sign in to Google. Resolves to undefined if the user cancels. */
async function requestGoogleToken(): Promise<string | undefined> {
  try {
    return await googleService.login();
  } catch (error) {
    // Only log this error, because it usually means that the user has closed Google's dialog.
    logger.log('Google returned no token:', error);
    return undefined;
  }
}

/**
 * Calls `onToken` if Google has redirected the browser back to this page with a token in the URL.
 */
function useGoogleRedirect(onToken: (token: string) => void): void {
  const takeToken = useEffectEvent(() => {
    const token = googleService.takeReturnedToken();
    if (token) onToken(token);
  });
  useEffect(() => {
    // Use a timer, because `onToken` sets state, which effects must not do synchronously.
    const timer = setTimeout(takeToken);
    return () => clearTimeout(timer);
  }, []);
}

/** Signs in with a provider, and shows errors. Ignores presses while a sign-in is running. */
function useProviderSignIn() {
  const { appleLogin, googleLogin } = useSignIn();
  const [running, setRunning] = useState<SignInProvider | null>(null);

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

  /** Call this when the user has pressed the provider's button. */
  const startSignIn = (provider: SignInProvider, signIn: () => Promise<unknown>) =>
    void runSignIn(provider, () => {
      sensorTrack.click('account_login_click', { content_info: { content: provider } });
      return signIn();
    });

  const signInWithGoogle = async () => {
    const isStorageAvailable = await checkChatStorage();
    if (!isStorageAvailable) return;
    const token = await requestGoogleToken();
    if (token) await googleLogin(token);
  };
  useGoogleRedirect((token) => {
    void runSignIn(LoginType.GOOGLE, () => googleLogin(token));
  });

  return {
    running,
    pressApple: () => startSignIn(LoginType.APPLE, appleLogin),
    pressGoogle: () => startSignIn(LoginType.GOOGLE, signInWithGoogle),
  };
}

/** Buttons to sign in with Apple or Google. */
export function ProviderButtons() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { running, pressApple, pressGoogle } = useProviderSignIn();
  const lastUsed = useAtomValue(loginTypeAtom);

  return (
    <>
      {canSignInWithApple ? (
        <View>
          <AppleButton
            disabled={running !== null}
            isBusy={running === LoginType.APPLE}
            onPress={pressApple}
          />
          {lastUsed === LoginType.APPLE ? <LastUsedBadge /> : null}
        </View>
      ) : null}
      {canSignInWithGoogle() ? (
        <ProviderButton
          disabled={running !== null}
          isBusy={running === LoginType.GOOGLE}
          isLastUsed={lastUsed === LoginType.GOOGLE}
          variant={isIos ? 'transparent' : 'confirm'}
          className={isIos ? 'border border-text/20' : undefined}
          logo={<GoogleLogo color={isIos ? rgbToHex(colors.text) : 'white'} />}
          text={t('Google登录')}
          onPress={pressGoogle}
        />
      ) : null}
    </>
  );
}
