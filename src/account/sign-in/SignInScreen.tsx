import { Image } from 'expo-image';
import { router } from 'expo-router';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { KeyboardAvoidingView, Pressable, ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getEnvironmentUrl } from '@/core/api/environment';
import { initSdks } from '@/core/attribution/initSdks';
import { isWeb } from '@/platform/device';
import { ThemedText } from '@/ui/kit/ThemedText';
import { SignInAgreement } from './SignInAgreement';
import { EmailSignInForm } from './EmailSignInForm';
import { FlowGradientBackground } from './FlowGradientBackground';
import { MissingServerUrlNotice } from './MissingServerUrlNotice';
import { ThirdPartySignInButtons } from './ThirdPartySignInButtons';
import { SignedOutOnly } from './SignedOutOnly';
import { useQuickPresses } from './useQuickPresses';
import { useLogoHidingScrollProps } from './useLogoHidingScrollProps';
import { isEmailSignInOffered } from './signInMethods';

/**
 * Browsers use the second font until the first font has loaded, and for characters that the first
 * font lacks.
 */
const DISPLAY_FONT = isWeb ? 'JingNanBoBo, System' : 'JingNanBoBo';

const appIcon = require('../../../assets/images/icon.png') as number;

/**
 * Number of quick presses on the logo that open the sign-in by phone number. This sign-in has no
 * button.
 */
const LOGO_PRESSES_FOR_PHONE_LOGIN = 6;

function SignInLogo() {
  const { t } = useTranslation();
  const countPress = useQuickPresses(LOGO_PRESSES_FOR_PHONE_LOGIN, () =>
    router.navigate('/setting/phone-login'),
  );
  return (
    <Pressable accessible={false} tabIndex={-1} className="items-center gap-5" onPress={countPress}>
      <Image
        source={appIcon}
        accessibilityLabel=""
        style={{ width: 100, height: 100, borderRadius: 20 }}
      />
      <ThemedText
        role="heading"
        type="2xl"
        className="text-center text-primary"
        style={{ fontFamily: DISPLAY_FONT }}
      >
        {t('注册登录免费对话')}
      </ThemedText>
    </Pressable>
  );
}

function SignInPageContent() {
  const { top, bottom } = useSafeAreaInsets();
  const scrollViewProps = useLogoHidingScrollProps();
  useEffect(() => {
    // Start analytics and crash reporting for users who are not signed in. For signed-in users,
    // `checkAuth` starts these services. Repeated calls do nothing.
    initSdks();
  }, []);

  return (
    <FlowGradientBackground>
      <KeyboardAvoidingView behavior="padding" className="flex-1">
        <ScrollView
          {...scrollViewProps}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={{ flexGrow: 1, paddingTop: top + 24, paddingBottom: bottom + 16 }}
        >
          <View className="w-full max-w-[420px] flex-1 gap-4 self-center px-6">
            <View className="flex-1 justify-center gap-10 pb-6">
              <SignInLogo />
              <View className="gap-4">
                {isEmailSignInOffered() ? <EmailSignInForm /> : null}
                <ThirdPartySignInButtons />
              </View>
            </View>
            <SignInAgreement />
          </View>
        </ScrollView>
      </KeyboardAvoidingView>
    </FlowGradientBackground>
  );
}

/**
 * Whether this build of the app contains the URL of its server. Always true in browsers, which have
 * loaded the page from this server. Cannot change while the screen is open.
 */
const hasServerUrl = (): boolean => isWeb || getEnvironmentUrl() !== '';

export const SignInScreen = () => (
  <SignedOutOnly>
    {hasServerUrl() ? <SignInPageContent /> : <MissingServerUrlNotice />}
  </SignedOutOnly>
);
