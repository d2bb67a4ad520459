import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { isIos } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { loginTypeAtom, useAtomValue } from '@/core/state';
import { LoginType } from '@/model';
import { rgbToHex, useTheme } from '@/ui/theme';
import { canKeepChats } from '../auth/canKeepChats';
import { googleService } from '../auth/googleService';
import { useSignIn } from '../auth/useSignIn';
import { AppleButton } from './AppleButton';
import { GoogleLogo } from './providerLogos';
import { LastUsedBadge, ProviderButton } from './ProviderButton';
import { hasAppleLogin, hasGoogleLogin } from './waysIn';

type Provider = LoginType.APPLE | LoginType.GOOGLE;

/** One sign-in at a time, whichever button began it. */
function useProviders() {
  const { appleLogin, googleLogin } = useSignIn();
  const [running, setRunning] = useState<Provider | null>(null);

  const run = async (provider: Provider, signIn: () => Promise<void>) => {
    if (running) return;
    setRunning(provider);
    try {
      await signIn();
    } catch (error) {
      // Nobody who has thought better of it needs to hear that.
      logger.log('Google sign-in ended:', error);
    } finally {
      setRunning(null);
    }
  };
  const press = (provider: Provider, signIn: () => Promise<void>) => {
    if (running) return;
    sensorTrack.click('account_login_click', { content_info: { content: provider } });
    void run(provider, signIn);
  };

  const comeBack = useEffectEvent(() => {
    const token = googleService.takeReturnedToken();
    if (token) void run(LoginType.GOOGLE, () => googleLogin(token));
  });
  useEffect(() => {
    const timer = setTimeout(comeBack);
    return () => clearTimeout(timer);
  }, []);

  return {
    running,
    askApple: () => press(LoginType.APPLE, appleLogin),
    askGoogle: () =>
      press(LoginType.GOOGLE, async () => {
        if (await canKeepChats()) await googleLogin(await googleService.login());
      }),
  };
}

/** The ways in through accounts that the user has elsewhere. */
export function ProviderButtons() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { running, askApple, askGoogle } = useProviders();
  const lastUsed = useAtomValue(loginTypeAtom);

  return (
    <>
      {hasAppleLogin ? (
        <View>
          <AppleButton
            disabled={running !== null}
            isBusy={running === LoginType.APPLE}
            onPress={askApple}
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
          onPress={askGoogle}
        />
      ) : null}
    </>
  );
}
