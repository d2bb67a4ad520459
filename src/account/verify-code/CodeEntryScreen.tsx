import { useEffect, useEffectEvent, useRef, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View, type TextInput } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Navbar, ThemedText, useMoveToastsAboveBottomView } from '@/ui/kit';
import { useCodeSentAt } from '../auth/sentCode';
import { CAPTCHA_CLOSE_DELAY } from '../captcha/captchaConfig';
import { CodeField } from './CodeField';
import { DigitKeypad, useKeypadHeight } from './DigitKeypad';
import { CodeRetryButtons } from './CodeRetryButtons';
import { useCodeEntry } from './useCodeEntry';

/**
 * The delay before the code field gets the focus. By then, the captcha and its closing animation
 * have ended.
 */
const FOCUS_DELAY_AFTER_CAPTCHA_MS = CAPTCHA_CLOSE_DELAY + 500;

/**
 * Calls `focus` after the screen has opened, and after each new code. Waits until the captcha has
 * closed, because an open captcha would keep the keyboard focus.
 */
function useFocusAfterCodeSent(focus: () => void): void {
  const sentAt = useCodeSentAt();
  const focusField = useEffectEvent(focus);
  useEffect(() => {
    const timer = setTimeout(focusField, FOCUS_DELAY_AFTER_CAPTCHA_MS);
    return () => clearTimeout(timer);
  }, [sentAt]);
}

const KEYPAD_GAP = 8;

interface CodeEntryScreenProps {
  /** A text that says where the code was sent. */
  sentTo: string;
  length: number;
  /**
   * Checks the code. Rejects if the code is wrong or the request fails. Resolves to false if the
   * check was interrupted, so that the user can try the same code again.
   */
  verifyCode: (code: string) => Promise<boolean>;
  onResend: () => void;
  /** Modals that the screen may show, such as a captcha. */
  children?: ReactNode;
}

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
  const keypadHeight = useKeypadHeight();
  const bottomPadding = bottom + 16;
  useMoveToastsAboveBottomView(KEYPAD_GAP + keypadHeight + bottomPadding);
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
            isChecking={entry.isVerifying}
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
