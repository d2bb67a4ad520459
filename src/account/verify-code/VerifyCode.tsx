import { Redirect, useLocalSearchParams } from 'expo-router';
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View, type TextInput } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Navbar, ThemedText } from '@/ui/kit';
import { sendEmailCode } from '../auth/sendCode';
import { useSignIn } from '../auth/useSignIn';
import { SignedOutOnly } from '../sign-in/SignedOutOnly';
import { CodeField } from './CodeField';
import { Keypad } from './Keypad';
import { ResendArea } from './ResendArea';
import { useCodeEntry } from './useCodeEntry';

const EMAIL_CODE_LENGTH = 6;

/** Where the code from the e-mail is typed. */
export function VerifyCode() {
  const { email } = useLocalSearchParams<{ email?: string }>();
  return (
    <SignedOutOnly>
      {email ? <EmailCode email={email} /> : <Redirect href="/setting/sign-in" />}
    </SignedOutOnly>
  );
}

function EmailCode({ email }: { email: string }) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const field = useRef<TextInput>(null);
  const { emailLogin } = useSignIn();
  const entry = useCodeEntry(EMAIL_CODE_LENGTH, (code) => emailLogin(email, code));

  const type = (code: string) => {
    entry.change(code);
    // A press on the keypad must not take the keys of a real keyboard away from the field.
    field.current?.focus();
  };

  return (
    <View className="flex-1 bg-background">
      <Navbar transparent />
      <ScrollView keyboardShouldPersistTaps="always">
        <View className="w-full max-w-[420px] self-center px-6 pt-4">
          <ThemedText type="title" role="heading">
            {t('填写验证码')}
          </ThemedText>
          <ThemedText className="mb-6 mt-2 text-text-muted">
            {t('已发送至 {{email}}', { email })}
          </ThemedText>
          <CodeField
            field={field}
            code={entry.code}
            length={EMAIL_CODE_LENGTH}
            disabled={entry.isVerifying}
            onChange={entry.change}
            onSubmit={entry.retry}
          />
          <ResendArea
            isVerifying={entry.isVerifying}
            onRetry={entry.canRetry ? entry.retry : undefined}
            onResend={() => void sendEmailCode(email, { navigate: false })}
          />
        </View>
      </ScrollView>
      <View
        className="w-full max-w-[420px] self-center px-6 pt-2"
        style={{ paddingBottom: bottom + 16 }}
      >
        <Keypad
          onDigit={(digit) => type(entry.code + digit)}
          onDelete={() => type(entry.code.slice(0, -1))}
        />
      </View>
    </View>
  );
}
