import { useTranslation } from 'react-i18next';
import { isIos } from '@/core/app';
import { loginTypeAtom, useAtomValue } from '@/core/state';
import { LoginType } from '@/model';
import { rgbToHex, useTheme } from '@/ui/theme';
import { IosOnlyAppleSignInButton } from './IosOnlyAppleSignInButton';
import { GoogleLogo } from './providerLogos';
import { SignInProviderButton } from './SignInProviderButton';
import { isAppleSignInOffered, isGoogleSignInOffered } from './signInMethods';
import { useProviderSignIn } from './useProviderSignIn';

export function ThirdPartySignInButtons() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { running, pressApple, pressGoogle } = useProviderSignIn();
  const lastUsed = useAtomValue(loginTypeAtom);

  return (
    <>
      {isAppleSignInOffered() ? (
        <IosOnlyAppleSignInButton
          disabled={running !== null}
          isBusy={running === LoginType.APPLE}
          isLastUsed={lastUsed === LoginType.APPLE}
          onPress={pressApple}
        />
      ) : null}
      {isGoogleSignInOffered() ? (
        <SignInProviderButton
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
