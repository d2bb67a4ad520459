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
import { googleService } from '../auth/googleService';
import { useSignIn } from '../auth/useSignIn';
import { AppleButton } from './AppleButton';
import { GoogleLogo } from './providerLogos';
import { LastUsedBadge, ProviderButton } from './ProviderButton';
import { hasAppleLogin, hasGoogleLogin } from './signInMethods';

type SignInProvider = LoginType.APPLE | LoginType.GOOGLE;

/** Signs in with a provider. Ignores presses while a sign-in is running. */
function useProviderSignIn() {
  const { appleLogin, googleLogin } = useSignIn();
  const [running, setRunning] = useState<SignInProvider | null>(null);

  const runSignIn = async (provider: SignInProvider, signIn: () => Promise<void>) => {
    if (running) return;
    setRunning(provider);
    try {
      await signIn();
    } catch (error) {
      // Only log this error. Errors of the sign-in were already shown, and other errors usually
      // mean that the user has closed Google's dialog.
      logger.log('Google sign-in ended:', error);
    } finally {
      setRunning(null);
    }
  };
  const handlePress = (provider: SignInProvider, signIn: () => Promise<void>) => {
    if (running) return;
    sensorTrack.click('account_login_click', { content_info: { content: provider } });
    void runSignIn(provider, signIn);
  };

  const signInWithGoogle = async () => {
    const isStorageAvailable = await checkChatStorage();
    if (!isStorageAvailable) return;
    const token = await googleService.login();
    await googleLogin(token);
  };

  // In browsers, Google redirects back to this page with a token in the URL.
  const continueAfterRedirect = useEffectEvent(() => {
    const token = googleService.takeReturnedToken();
    if (token) void runSignIn(LoginType.GOOGLE, () => googleLogin(token));
  });
  useEffect(() => {
    // Use a timer, because effects must not set state synchronously.
    const timer = setTimeout(continueAfterRedirect);
    return () => clearTimeout(timer);
  }, []);

  return {
    running,
    pressApple: () => handlePress(LoginType.APPLE, appleLogin),
    pressGoogle: () => handlePress(LoginType.GOOGLE, signInWithGoogle),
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
      {hasAppleLogin ? (
        <View>
          <AppleButton
            disabled={running !== null}
            isBusy={running === LoginType.APPLE}
            onPress={pressApple}
          />
          {lastUsed === LoginType.APPLE ? <LastUsedBadge /> : null}
        </View>
      ) : null}
      {hasGoogleLogin() ? (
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
