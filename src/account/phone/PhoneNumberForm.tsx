import { router } from 'expo-router';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { sensorTrack } from '@/core/analytics';
import {
  BottomSafeAreaView,
  Button,
  Navbar,
  ThemedInput,
  ThemedText,
  useKeyboardPadding,
} from '@/ui/kit';
import { PHONE_NUMBER_LENGTH } from '../auth/sendCode';
import { useSmsCodeRequest } from '../captcha/useSmsCodeRequest';
import { FlowGradientBackground } from '../sign-in/FlowGradientBackground';
import { useSecondsUntilResend } from '../sign-in/useSecondsUntilResend';

/**
 * Returns the digits of a typed or pasted phone number, without the country code of mainland China.
 * Keyboards and contacts often add this code, and no number there begins with 86.
 */
const toNationalNumber = (text: string): string =>
  text
    .replace(/\D/g, '')
    .replace(/^(00)?86/, '')
    .slice(0, PHONE_NUMBER_LENGTH);

interface PhoneNumberFormProps {
  heading: string;
  /** Whether the code is used to sign in or to bind the number to the account. */
  type: 'login' | 'bind';
}

/**
 * A form that sends a code to a phone number. The texts exist only in Chinese, because the app
 * accepts only numbers from mainland China.
 */
export function PhoneNumberForm({ heading, type }: PhoneNumberFormProps) {
  const [phone, setPhone] = useState('');
  const secondsLeft = useSecondsUntilResend();
  const { requestCode, captcha } = useSmsCodeRequest(phone, () =>
    router.push({ pathname: '/setting/verify-code', params: { phone, type } }),
  );
  const keyboardPadding = useKeyboardPadding();
  const canSend = phone.length === PHONE_NUMBER_LENGTH && secondsLeft === 0;

  const submit = () => {
    if (!canSend) return;
    sensorTrack.click('get_verification_click', { content_info: { content: 'get_verification' } });
    requestCode();
  };

  return (
    <FlowGradientBackground>
      <Navbar transparent />
      <Animated.View className="flex-1" style={keyboardPadding}>
        <ScrollView keyboardShouldPersistTaps="handled" contentContainerClassName="grow">
          <View className="w-full max-w-[420px] gap-4 self-center px-6 pt-12">
            <ThemedText type="title" role="heading" className="mb-4">
              {heading}
            </ThemedText>
            <View className="min-h-14 flex-row items-center gap-3 rounded-full border border-text/10 bg-surface px-6 web:focus-within:border-primary">
              {type === 'bind' ? <ThemedText>+86</ThemedText> : null}
              <ThemedInput
                accessibilityLabel="手機號"
                placeholder="請輸入手機號"
                value={phone}
                onChangeText={(text) => setPhone(toNationalNumber(text))}
                onSubmitEditing={submit}
                keyboardType="number-pad"
                autoComplete="tel-national"
                textContentType="telephoneNumber"
                className="flex-1 web:outline-none"
              />
            </View>
            <Button
              variant="confirm"
              disabled={!canSend}
              aria-disabled={!canSend}
              onPress={submit}
              text={secondsLeft > 0 ? `重新获取(${secondsLeft}s)` : '获取验证码'}
            />
          </View>
          <BottomSafeAreaView />
        </ScrollView>
      </Animated.View>
      {captcha}
    </FlowGradientBackground>
  );
}
