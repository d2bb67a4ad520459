import { useEffect, useEffectEvent, useRef, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View, type TextInput } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { smsSentTimestampAtom, useAtomValue } from '@/core/state';
import { Navbar, ThemedText, useKeepToastsAbove } from '@/ui/kit';
import { CAPTCHA_CLOSE_DELAY } from '../captcha/captchaConfig';
import { CodeField } from './CodeField';
import { DigitKeypad, useKeypadHeight } from './DigitKeypad';
import { CodeRetryButtons } from './CodeRetryButtons';
import { useCodeEntry } from './useCodeEntry';

/** The time from sending the code until the captcha has closed and faded out. */
const CAPTCHA_CLOSE_TIME_MS = CAPTCHA_CLOSE_DELAY + 500;

/**
 * Calls `focus` after the screen has opened, and each time after a code was sent. Before an SMS, the
 * app shows a captcha. An open captcha would keep the keyboard focus, so wait until it has closed.
 */
function useFocusAfterCodeSent(focus: () => void): void {
  const sentAt = useAtomValue(smsSentTimestampAtom);
  const focusField = useEffectEvent(focus);
  useEffect(() => {
    const timer = setTimeout(focusField, CAPTCHA_CLOSE_TIME_MS);
    return () => clearTimeout(timer);
  }, [sentAt]);
}

const KEYPAD_GAP = 8;

interface CodeEntryScreenProps {
  /** A text that says where the code was sent. */
  sentTo: string;
  length: number;
  /**
   * Checks the code. Resolves to false if the check was interrupted and the same code can be tried
   * again.
   */
  verifyCode: (code: string) => Promise<boolean>;
  onResend: () => void;
  /** The modals of the screen. */
  children?: ReactNode;
}

/** The layout of the screens on which users enter a code. */
export function CodeEntryScreen({
  sentTo,
  length,
  verifyCode,
  onResend,
  children,
}: CodeEntryScreenProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const field = useRef<TextInput>(null);
  const bottomPadding = bottom + 16;
  useKeepToastsAbove(KEYPAD_GAP + useKeypadHeight() + bottomPadding);
  const entry = useCodeEntry(length, verifyCode);

  const focusField = () => field.current?.focus();
  useFocusAfterCodeSent(focusField);

  const pressAndRefocus = (handlePress: () => void) => {
    handlePress();
    // Keep the focus in the field, so that a hardware keyboard still works after a press on the
    // keypad.
    focusField();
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
            isDimmed={entry.isVerifying}
            onChange={entry.enterText}
            onSubmit={entry.retry}
          />
          <CodeRetryButtons
            isVerifying={entry.isVerifying}
            onRetry={entry.canRetry ? entry.retry : undefined}
            onResend={onResend}
          />
        </View>
      </ScrollView>
      <View
        className="w-full max-w-[420px] self-center px-6"
        style={{ paddingTop: KEYPAD_GAP, paddingBottom: bottomPadding }}
      >
        <DigitKeypad
          onDigit={(digit) => pressAndRefocus(() => entry.addDigit(digit))}
          onDelete={() => pressAndRefocus(entry.deleteDigit)}
        />
      </View>
      {children}
    </View>
  );
}
