import { useState, type RefObject } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, TextInput, View } from 'react-native';
import { cn } from '@/core/app';
import { ThemedText } from '@/ui/kit';
import { hideAndroidKeyboard } from '@/ui/kit/hideAndroidKeyboard';
import { MAX_KEY_FONT_SCALE } from './DigitKeypad';

interface CodeFieldProps {
  field: RefObject<TextInput | null>;
  code: string;
  length: number;
  /** Whether the code is being checked. The field is then dimmed and ignores all input. */
  isChecking: boolean;
  onChange: (text: string) => void;
  onSubmit: () => void;
}

/** Codes with up to this many digits have larger boxes. */
const MAX_SHORT_CODE_LENGTH = 4;

interface DigitBoxProps {
  /** Undefined if the user has not entered this digit yet. */
  digit: string | undefined;
  /**
   * Whether the box has the highlighted border. This is the box for the next digit, or the last box
   * if the code is complete.
   */
  isCurrent: boolean;
  isSmall: boolean;
}

const DigitBox = ({ digit, isCurrent, isSmall }: DigitBoxProps) => (
  <View
    aria-hidden
    className={cn(
      'max-w-16 flex-1 items-center justify-center rounded-2xl border border-text/10 bg-surface',
      isSmall ? 'h-14' : 'h-[72px]',
      digit !== undefined && 'border-primary/40 bg-primary/15',
      isCurrent && 'border-primary',
    )}
  >
    <ThemedText type="2xl" maxFontSizeMultiplier={MAX_KEY_FONT_SCALE} className="font-semibold">
      {digit}
    </ThemedText>
  </View>
);

/**
 * Shows each digit of a code in a box. An invisible text field receives pasted codes and input from
 * hardware keyboards. The field opens no on-screen keyboard, because the screen has its own keypad.
 */
export function CodeField({ field, code, length, isChecking, onChange, onSubmit }: CodeFieldProps) {
  const { t } = useTranslation();
  const [isFocused, setIsFocused] = useState(false);
  const currentIndex = Math.min(code.length, length - 1);
  const isLongCode = length > MAX_SHORT_CODE_LENGTH;

  return (
    <View
      className={cn(
        'flex-row justify-center',
        isLongCode ? 'gap-2' : 'gap-4',
        isChecking && 'opacity-60',
      )}
    >
      {Array.from({ length }, (_, i) => (
        <DigitBox
          key={i}
          digit={code[i]}
          isCurrent={isFocused && i === currentIndex}
          isSmall={isLongCode}
        />
      ))}
      <TextInput
        ref={field}
        autoFocus
        accessibilityLabel={t('验证码')}
        value={code}
        onChangeText={isChecking ? undefined : onChange}
        onSubmitEditing={isChecking ? undefined : onSubmit}
        blurOnSubmit={false}
        onFocus={() => {
          setIsFocused(true);
          hideAndroidKeyboard();
        }}
        onBlur={() => setIsFocused(false)}
        inputMode="none"
        autoComplete="one-time-code"
        autoCorrect={false}
        caretHidden
        style={[StyleSheet.absoluteFill, styles.unseen]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  unseen: { color: 'transparent', backgroundColor: 'transparent', textAlign: 'center' },
});
