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
import { Agreement } from './Agreement';
import { EmailSection } from './EmailSection';
import { FlowGradientBackground } from './FlowGradientBackground';
import { NoServer } from './NoServer';
import { ProviderButtons } from './ProviderButtons';
import { SignedOutOnly } from './SignedOutOnly';
import { useQuickTaps } from './useQuickTaps';
import { useRoomToWrite } from './useRoomToWrite';
import { hasEmailLogin } from './waysIn';

/** A browser needs to be told what to take until the font is there, or where it lacks a sign. */
const DISPLAY_FONT = isWeb ? 'JingNanBoBo, System' : 'JingNanBoBo';

const appIcon = require('../../../assets/images/icon.png') as number;

/** So many taps lead to the sign-in by phone number, which no button shows. */
const TAPS_TO_PHONE = 6;

function Logo() {
  const { t } = useTranslation();
  const tap = useQuickTaps(TAPS_TO_PHONE, () => router.navigate('/setting/phone-login'));
  return (
    <Pressable accessible={false} tabIndex={-1} className="items-center gap-5" onPress={tap}>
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

function WaysIn() {
  const { top, bottom } = useSafeAreaInsets();
  const page = useRoomToWrite();
  useEffect(initSdks, []);

  return (
    <FlowGradientBackground>
      <KeyboardAvoidingView behavior="padding" className="flex-1">
        <ScrollView
          {...page}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={{ flexGrow: 1, paddingTop: top + 24, paddingBottom: bottom + 16 }}
        >
          <View className="w-full max-w-[420px] flex-1 gap-4 self-center px-6">
            <View className="flex-1 justify-center gap-10 pb-6">
              <Logo />
              <View className="gap-4">
                {hasEmailLogin ? <EmailSection /> : null}
                <ProviderButtons />
              </View>
            </View>
            <Agreement />
          </View>
        </ScrollView>
      </KeyboardAvoidingView>
    </FlowGradientBackground>
  );
}

/** A browser knows the server that the page came from. */
const hasServer = () => isWeb || getEnvironmentUrl() !== '';

/** The first screen of whoever is not signed in. */
export const SignInScreen = () => (
  <SignedOutOnly>{hasServer() ? <WaysIn /> : <NoServer />}</SignedOutOnly>
);
