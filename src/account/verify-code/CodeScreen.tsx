import { useEffect, useRef, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View, type TextInput } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { smsSentTimestampAtom, useAtomValue } from '@/core/state';
import { Navbar, ThemedText, useToastFoot } from '@/ui/kit';
import { CodeField } from './CodeField';
import { Keypad, useKeypadHeight } from './Keypad';
import { ResendArea } from './ResendArea';
import { useCodeEntry } from './useCodeEntry';

/** After a code was sent. */
const CAPTCHA_GONE_MS = 1000;

const ABOVE_KEYPAD = 8;

interface CodeScreenProps {
  /** Where the code went. */
  sentTo: string;
  length: number;
  /** Answers false when it broke off on its way and the same code may be tried again. */
  check: (code: string) => Promise<boolean>;
  onResend: () => void;
  /** Dialogs. */
  children?: ReactNode;
}

/** Boxes for the digits of a code, and the keys to fill them. */
export function CodeScreen({ sentTo, length, check, onResend, children }: CodeScreenProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const field = useRef<TextInput>(null);
  const foot = bottom + 16;
  useToastFoot(ABOVE_KEYPAD + useKeypadHeight() + foot);
  const entry = useCodeEntry(length, check);

  const sentAt = useAtomValue(smsSentTimestampAtom);
  useEffect(() => {
    // A captcha may still stand over the screen, and keep the keys for itself.
    const timer = setTimeout(() => field.current?.focus(), CAPTCHA_GONE_MS);
    return () => clearTimeout(timer);
  }, [sentAt]);

  const press = (key: () => void) => {
    key();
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
          <ThemedText className="mb-6 mt-2 text-text/70">{sentTo}</ThemedText>
          <CodeField
            field={field}
            code={entry.code}
            length={length}
            disabled={entry.isVerifying}
            onChange={entry.change}
            onSubmit={entry.retry}
          />
          <ResendArea
            isVerifying={entry.isVerifying}
            onRetry={entry.canRetry ? entry.retry : undefined}
            onResend={onResend}
          />
        </View>
      </ScrollView>
      <View
        className="w-full max-w-[420px] self-center px-6"
        style={{ paddingTop: ABOVE_KEYPAD, paddingBottom: foot }}
      >
        <Keypad
          onDigit={(digit) => press(() => entry.addDigit(digit))}
          onDelete={() => press(entry.deleteDigit)}
        />
      </View>
      {children}
    </View>
  );
}
